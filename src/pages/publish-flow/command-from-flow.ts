import { BookTagSelection } from '../../api/explore/book-tag-selection'
import { type AuthorPublishCommand, publishCommandJson } from '../../api/publishing/author-publish'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import type { PublishFlowController } from './publish-flow-controller'

type FirstChapter = AuthorPublishCommand['firstChapter']

/** The text of the request by which the work appears. */
export function commandFromFlow(flow: PublishFlowController, firstChapter: FirstChapter): string {
  const { core, facts, sorting, rights, price } = flow
  const source = rights.source.peek()
  const coins = price.coins.peek()
  const usesBookTags = sorting.usesBookTags.peek()
  return JSON.stringify(
    publishCommandJson({
      title: facts.title.peek(),
      workForm: core.form.peek() === 'single' ? 'single' : 'serial',
      categoryKeys: usesBookTags ? [] : sorting.categoryKeys.peek(),
      bookTags: usesBookTags ? sorting.bookTags.peek() : BookTagSelection.none,
      communityTagKeys: sorting.presetTags.peek(),
      coverAssetId: facts.coverAssetId.peek(),
      sourceLocale: VarnelSupportedLanguage.code(facts.language.peek()),
      source,
      isDeclared: source === 'reprint' ? rights.isReprintAccepted.peek() : rights.isDeclared.peek(),
      proofId: rights.proof.peek()?.id ?? null,
      originalAuthor: rights.originalAuthor.peek(),
      sourceReference: rights.reference.peek(),
      ageRating: facts.ageRating.peek(),
      aiLevel: facts.aiLevel.peek(),
      chapterPriceCoins: coins.chapter,
      workUnlockPriceCoins: coins.whole,
      firstChapter,
    }),
  )
}
