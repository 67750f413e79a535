import { signal } from '@preact/signals'
import { ReaderAccessStatus } from '../../api/reader/chapter/chapter-access'
import type { ReaderChapterParagraph } from '../../api/reader/chapter/chapter-paragraph'
import { nextFrame } from '../../platform/spare-frames'
import { knownBlockParts } from '../engine/blocks/bring-blocks'
import { bringScrollParts } from '../engine/body/bring-scroll-parts'
import { browserTextLayout } from '../engine/layout/browser-text-layout'
import { ReaderIncrementalChapterPaginator } from '../engine/pagination/incremental-paginator'
import { paginateInFrames } from '../engine/pagination/paginate-in-frames'
import { isReaderBlock } from '../engine/pagination/paragraph-kind'
import { prepareReaderChapter, prepareReaderFace } from '../engine/typography/chapter-preparation'
import { ReaderChapterHeading } from '../engine/values/chapter-heading'
import type { ReaderText } from '../engine/values/reader-text'
import { ReaderTextMetrics } from '../engine/values/text-metrics'
import { ReaderTextPage } from '../engine/values/text-page'
import type { ReaderFontFamily } from '../look/reading-options'
import { readerTextStyle } from '../look/reading-text-style'
import type { ReaderKnownSpot, ReaderPlace } from './reader-place'

type Chapter = ReaderText
type Pages = readonly ReaderTextPage[]

interface LayoutOptions {
  readonly signal: AbortSignal
  /** Whether the reader waits for some of these pages, which are then handed over before the rest is there. */
  readonly isEnough: (pages: Pages) => boolean
  /** Whether they see nothing until then. Else there are pages that have to answer their fingers. */
  readonly isUrgent: () => boolean
}

export interface ChapterLayoutOptions {
  /** None where the chapter's own number counts; 0 for a chapter that isn't counted. */
  readonly displayNumberOf?: (chapterId: string) => number | null
  /** How much of a chapter's first page is taken by something else, in pixels. */
  readonly firstPageInsetOf?: (chapterId: string) => number
  /** Ends when there is time to lay out what nobody waits for. */
  readonly rest?: () => Promise<void>
  /** Whether somebody looks at the place of these pages. Left out where it is always so. */
  readonly isAwaited?: () => boolean
}

/** Turns chapters into pages, each in the style of its own language. */
export class ChapterLayout {
  /** The face that the reader fetched and chose. */
  readonly downloadedFamily = signal<string | null>(null)
  /** The family whose letters were fetched for a chapter. */
  private readonly prepared = new WeakMap<Chapter, ReaderFontFamily>()
  /** Chapters that were laid out before all of their letters had come. */
  private readonly provisional = new WeakSet<Chapter>()

  constructor(private readonly options: ChapterLayoutOptions = {}) {}

  async *run(
    chapter: Chapter,
    metrics: ReaderTextMetrics,
    { signal, isEnough, isUrgent }: LayoutOptions,
  ): AsyncGenerator<Pages> {
    if (!ReaderTextMetrics.isUsable(metrics)) return
    const { fontFamily, pageTurn } = metrics.readingOptions
    if (this.prepared.get(chapter) !== fontFamily && !(await prepareReaderChapter(chapter, fontFamily))) {
      this.provisional.add(chapter)
    }
    this.prepared.set(chapter, fontFamily)
    // Pages can be read as well, where the rest can't be fetched.
    const scroll = pageTurn === 'scroll' ? await bringScrollParts().catch(() => null) : null
    if (signal.aborted) return
    const Layout = scroll?.ReaderIncrementalScrollPage ?? ReaderIncrementalChapterPaginator
    const work = new Layout(this.textOf(chapter), this.metricsFor(chapter, metrics), browserTextLayout)
    const isThere = () => isEnough(work.pages)
    const frames = { signal, rest: this.options.rest, isEnough: isThere }
    try {
      if (isUrgent() && this.options.isAwaited?.() !== false && work instanceof ReaderIncrementalChapterPaginator) {
        while (!work.isComplete && !isThere()) work.step(1)
        yield work.pages
        if (work.isComplete) return
      }
      do {
        if (!(await paginateInFrames(work, frames))) return
        // To draw them is work enough for a frame of its own.
        await nextFrame()
        yield work.pages
      } while (!work.isComplete)
    } finally {
      if (!work.isComplete) work.close()
    }
  }

  /** Whether a chapter was measured in a stand-in for letters that were on their way. */
  isProvisional = (chapter: Chapter): boolean => this.provisional.has(chapter)

  /** Lets the first page not pay for the first use of its typeface, while its text is still on its way. */
  warmUp({ readingOptions }: ReaderTextMetrics, words: string, locale: string | null): void {
    void prepareReaderFace(readerTextStyle(readingOptions, locale, this.downloadedFamily.peek()), words)
  }

  private textOf(chapter: Chapter) {
    const { chapterId, paragraphs, inlineAnnotations: annotations, footnotes } = chapter
    const heading = ReaderChapterHeading.of(chapter, { displayNumber: this.options.displayNumberOf?.(chapterId) })
    const shown = knownBlockParts() ? paragraphs : paragraphs.map(withoutBlock)
    return { chapterId, paragraphs: shown, annotations, footnotes, heading }
  }

  private metricsFor({ chapterId, locale, accessStatus }: Chapter, metrics: ReaderTextMetrics): ReaderTextMetrics {
    const baseStyle = readerTextStyle(metrics.readingOptions, locale, this.downloadedFamily.peek())
    const firstPageHeight = metrics.firstPageHeight - (this.options.firstPageInsetOf?.(chapterId) ?? 0)
    const own = ReaderTextMetrics.forLocale({ ...metrics, baseStyle, firstPageHeight }, locale)
    // Only whole works have something to offer below a chapter's last line.
    return accessStatus === ReaderAccessStatus.trial ? ReaderTextMetrics.withChapterEndMinHeight(own, 0) : own
  }
}

/** A block that nothing is there to draw is read as text. */
const withoutBlock = (paragraph: ReaderChapterParagraph): ReaderChapterParagraph =>
  isReaderBlock(paragraph) ? { ...paragraph, format: null, inlineStyles: [] } : paragraph

/** Whether all pages of a chapter are there. */
export const isLaidOut = ({ paragraphs }: Chapter, pages: Pages): boolean =>
  paragraphs.length === 0 || pages.at(-1)?.isChapterEnd === true

/** What a place means in a text; none while there is no text that could tell. */
export function knownSpot({ spot }: ReaderPlace, chapter: Chapter): ReaderKnownSpot | null {
  if (typeof spot !== 'function') return spot
  return chapter.paragraphs.length === 0 ? null : spot(chapter)
}

/** Which of a chapter's pages a place is on; none while it may still come. */
export function pageOfSpot(spot: ReaderKnownSpot | null, chapter: Chapter, pages: Pages): number | null {
  const isComplete = isLaidOut(chapter, pages)
  if (spot === null || (pages.length === 0 && !isComplete)) return null
  if (spot === 'start') return 0
  const last = Math.max(pages.length - 1, 0)
  if (spot === 'end') return isComplete ? last : null
  const page = ReaderTextPage.indexForAnchor(pages, spot)
  return isComplete || page < last ? page : null
}
