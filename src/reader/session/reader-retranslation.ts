import { type ReaderChapterResponse, serverChapterOf } from '../../api/reader/chapter/chapter-response'
import type { ReaderRetranslationRange, ReaderRetranslationSelection } from '../../api/reader/reader-retranslation-api'
import { isGuest } from '../../core/present-account'
import type { ReaderTextSelection } from '../engine/selection/text-selection'
import { perChapter } from './per-chapter'
import type { ReaderCore } from './reader-core'
import {
  applyReaderRetranslations,
  isReaderPicture,
  readerRetranslationRangeOf,
  readerShowsTranslation,
} from './retranslation/retranslated-chapter'
import { ReaderRetranslationSession } from './retranslation/retranslation-session'

type Chapter = ReaderChapterResponse

/** What is to be translated anew. */
export interface ReaderRetranslationTarget {
  readonly range: ReaderRetranslationRange
  /** What the reader chose for these paragraphs before. */
  readonly chosen: ReaderRetranslationSelection | null
  /** As they are shown now. */
  readonly texts: readonly string[]
}

/** Shows each chapter in the wording that the reader has chosen, and has passages translated anew. */
export class ReaderRetranslation {
  readonly session = new ReaderRetranslationSession()
  /** Which paragraphs are shown in another wording. */
  readonly paragraphsOf: (chapterId: string) => ReadonlySet<number>

  constructor(private readonly core: ReaderCore) {
    const { choices } = this.session
    core.pages.present = this.present
    this.paragraphsOf = perChapter(core.pages, retranslatedIn, new Set())
    core.onClear(() => this.session.reset())
    core.onClose(() => this.session.dispose())
    core.watch(
      () => core.chapter.value,
      (chapter) => chapter && void this.bringChosen(chapter),
    )
    // A neighbour gets its wording before the reader comes to it, and not under their eyes.
    core.watch(
      () =>
        core.pages.chapters.value.map(({ item }) => `${item.chapterId} ${item.locale} ${item.sourceVersion}`).join(),
      () => {
        for (const { item } of core.pages.chapters.peek()) void this.bringChosen(item)
      },
    )
    core.watch(
      () => core.chapter.value && choices.of(core.chapter.value.chapterId, core.chapter.value.locale),
      () => this.showChosen(core.chapter.peek()?.chapterId),
    )
  }

  readonly isOfferedIn = (chapterId: string): boolean => {
    const chapter = this.core.pages.find(chapterId)
    return chapter !== null && this.session.choices.isOffered.value && this.isTranslation(chapter)
  }

  /** Null where nothing of the selection can be translated. */
  readonly targetOf = ({ chapterId, spans }: ReaderTextSelection): ReaderRetranslationTarget | null => {
    const chapter = this.core.pages.find(chapterId)
    const selected = chapter && readerRetranslationRangeOf(chapter, spans, this.session.limits.maxParagraphs)
    if (!selected) return null
    const chosen =
      chapter.retranslations?.selections.find(
        ({ paragraphStart, paragraphEnd }) =>
          paragraphStart <= selected.paragraphStart && selected.paragraphEnd <= paragraphEnd,
      ) ?? null
    const { paragraphStart, paragraphEnd } = chosen ?? selected
    const texts = chapter.paragraphs
      .filter(({ paragraphIndex }) => paragraphIndex >= paragraphStart && paragraphIndex <= paragraphEnd)
      .filter((paragraph) => !isReaderPicture(paragraph))
      .map(({ body }) => body)
    return { range: { ...selected, paragraphStart, paragraphEnd, isCut: !chosen && selected.isCut }, chosen, texts }
  }

  /** The text from which was translated has changed: everything about the chapter is asked for anew. */
  readonly reload = async ({ chapterId, locale }: ReaderRetranslationRange): Promise<void> => {
    this.session.choices.forget(chapterId, locale)
    await this.core.refresh.chapter(chapterId)
    if (!isGuest()) await this.session.choices.load(chapterId, locale)
  }

  private isTranslation = (chapter: Chapter): boolean =>
    this.core.edition.value.mode !== 'source' && readerShowsTranslation(chapter)

  private readonly present = (chapter: Chapter): Chapter => {
    if (!this.isTranslation(chapter)) return serverChapterOf(chapter)
    return applyReaderRetranslations(chapter, this.session.choices.of(chapter.chapterId, chapter.locale))
  }

  private async bringChosen(chapter: Chapter) {
    const { choices } = this.session
    const { chapterId, locale, sourceVersion } = chapter
    if (isGuest() || !readerShowsTranslation(chapter)) return
    const known = choices.of(chapterId, locale)
    // They were made for another text of the chapter.
    if (known?.selections.length && known.sourceVersion !== sourceVersion) choices.forget(chapterId, locale)
    await choices.load(chapterId, locale)
    this.showChosen(chapterId)
  }

  private showChosen(chapterId = '') {
    const chapter = this.core.pages.find(chapterId)
    if (!chapter) return
    const bodiesOf = ({ paragraphs }: Chapter) => paragraphs.map(({ body }) => body).join('\n')
    if (bodiesOf(this.present(chapter)) !== bodiesOf(chapter)) this.core.replace(chapter)
  }
}

function retranslatedIn({ retranslations }: Chapter): ReadonlySet<number> {
  const indexes = (retranslations?.selections ?? []).flatMap(({ paragraphStart, paragraphs }) =>
    paragraphs.map((_, position) => paragraphStart + position),
  )
  return new Set(indexes)
}
