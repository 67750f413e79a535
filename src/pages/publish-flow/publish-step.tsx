import { BookTagPicker } from '../../common/book-tags/book-tag-picker'
import type { PageProps } from '../../navigation/route'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { useText } from '../../text/use-text'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelBookCover } from '../../ui/covers/varnel-book-cover'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { VarnelSettingGroup } from '../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import type { PublishFlowController } from './publish-flow-controller'
import page from './publish-flow-page.module.css'
import styles from './publish-step.module.css'

type Props = PageProps<PublishFlowController>

/** The work as it is about to appear. */
export function PublishStep({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const { rights, sorting } = controller
  const source = rights.source.value
  return (
    <>
      <SummaryCard controller={controller} />
      {sorting.usesBookTags.value ? (
        <BookTagPicker selection={sorting.bookTags.value} />
      ) : (
        <div class={page.tags}>
          {sorting.categoryKeys.value.map((key) => (
            <VarnelTag key={key} label={sorting.categoryLabel(key)} muted />
          ))}
        </div>
      )}
      <PublishRows controller={controller} />
      {(source === 'licensed' || source === 'reprint') && rights.proof.value && (
        <p class={page.quiet}>{rights.proof.value.name}</p>
      )}
      {source === 'reprint' && <p class={page.note}>{text.reprintAfterPublish}</p>}
      {source === 'publicDomain' && <p class={page.note}>{text.publicDomainAfterPublish}</p>}
      <p class={page.note}>{text.liveRelease}</p>
    </>
  )
}

function SummaryCard({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const { book, chapter, core, facts, rights, sorting } = controller
  const title = facts.title.value.trim() || text.publishUntitled
  const language = VarnelSupportedLanguage.label(facts.language.value)
  const form = core.form.value === 'single' ? text.formSingle : text.formSerial
  const meta =
    core.form.value === 'book'
      ? text.bookSummaryMeta({ language, chapters: book.selected.value.length, words: book.wordCount.value })
      : text.publishSummaryMeta(chapter.wordCount.value, { form, language })
  const source = rights.source.value
  const author = rights.originalAuthor.value.trim()
  const byline = source === 'publicDomain' ? text.publishBylinePublicDomain({ author }) : text.publishByline({ author })
  const tags = [...(rights.isAttributed.value ? [text.sourceOption(source)] : []), ...sorting.chosenTagLabels.value]
  return (
    <div class={styles.summary} data-key="publish-flow-summary">
      <VarnelBookCover image={facts.cover.value} title={title} width={64} />
      <div class={styles.words}>
        <h2 class={styles.title} dir="auto">
          {title}
        </h2>
        {rights.isAttributed.value && <p class={styles.byline}>{byline}</p>}
        <p class={page.quiet}>{meta}</p>
        {tags.length > 0 ? (
          <div class={page.tags}>
            {tags.map((tag) => (
              <VarnelTag key={tag} label={tag} muted />
            ))}
          </div>
        ) : (
          !sorting.usesBookTags.value && <p class={page.quiet}>{text.publishNoTags}</p>
        )}
      </div>
    </div>
  )
}

function PublishRows({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const { book, chapter, core, facts, price, rights } = controller
  const source = rights.source.value
  const isReprint = source === 'reprint'
  const reference = rights.reference.value.trim()
  const { chapter: perChapter, whole } = price.coins.value
  const coins = perChapter ?? whole
  const attributed: readonly (readonly [string, string | false])[] = [
    [text.ruleBylineLabel, isReprint ? text.ruleBylineReprint : text.ruleBylinePublicDomain],
    [isReprint ? text.ruleSourceLabel : text.publicDomainNoteLabel, reference],
    [text.ruleMonetizationLabel, isReprint ? text.reprintMonetizationValue : text.publicDomainMonetizationValue],
    [text.ruleTranslationLabel, text.ruleTranslationValue],
  ]
  const sold: readonly (readonly [string, string | false])[] = [
    [text.monetizationLabel, text.monetizationOption(price.isFree.value ? 'free' : 'commercial')],
    [perChapter === null ? text.wholeCoinPrice : text.chapterCoinPrice, coins !== null && String(coins)],
  ]
  const body =
    core.form.value === 'book'
      ? (book.fileName.value ?? text.formBook)
      : (chapter.fileName.value ?? text.bodyFromEditor)
  const count = core.form.value === 'book' ? 0 : chapter.illustrationCount.value
  const rows: readonly (readonly [string, string | false])[] = [
    [text.sourceLabel, text.sourceOption(source)],
    ...(rights.isAttributed.value ? attributed : sold),
    [text.ageRatingLabel, text.ageRatingOption(facts.ageRating.value)],
    [text.aiLevelLabel, text.aiLevelOption(facts.aiLevel.value)],
    [text.workCoverLabel, facts.coverAssetId.value ? text.workCoverUploaded : text.workCoverAuto],
    [
      text.chapterHeaderLabel,
      core.form.value !== 'book' && (chapter.images.hasHeader.value ? text.chapterHeaderAdded : text.chapterHeaderNone),
    ],
    [text.bodyLabel, body],
    [text.illustrationsLabel, count > 0 && text.illustrationCount(count)],
  ]
  return (
    <VarnelSettingGroup title={text.publishInfoLabel}>
      {rows.map(
        ([title, value]) => value && <VarnelSettingRow key={title} title={title} value={value} valueMaxLines={2} />,
      )}
    </VarnelSettingGroup>
  )
}
