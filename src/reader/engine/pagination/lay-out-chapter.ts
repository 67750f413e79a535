/*
 * Turns a chapter into pages as a generator that its caller drives. It first settles the height of
 * the header picture and the heading, then takes the paragraphs in order, gets each one measured
 * and hands it to the placing function for its kind. These share one page builder, which adds full
 * pages to the caller's array. To keep captions and short endings with what precedes them, the
 * layout looks ahead by running itself on single paragraphs.
 */
import type { ReaderChapterParagraph } from '../../../api/reader/chapter/chapter-paragraph'
import type { TextLayout } from '../layout/text-layout'
import { measureReaderChapterHeadingHeight } from '../page/chapter-heading-height'
import { readerParagraphGap } from '../typography/paragraph-space'
import { ReaderChapterHeading } from '../values/chapter-heading'
import type { ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderTextPage } from '../values/text-page'
import { indexReaderChapter } from './chapter-index'
import type { ReaderChapterText } from './chapter-text'
import { planReaderHeaderImage } from './header-image-plan'
import { type ReaderLayoutPace, type ReaderMeasuredParagraph, ReaderMeasuredParagraphs } from './measured-paragraphs'
import { ReaderPageBuilder } from './page-builder'
import { isReaderIndependentBlock } from './paragraph-kind'
import { placeReaderCards } from './place-cards'
import { placeReaderText, readerLostHeight } from './place-text'
import { placeReaderBlock, placeReaderIllustration } from './place-whole'
import { readerBlockSlice, readerIllustrationSlice } from './whole-slice'

/**
 * Fills `pages` with a chapter. It pauses after every page and between paragraphs; whoever drives it may stop there for
 * a while or for good.
 */
export function* layOutReaderChapter(
  chapter: ReaderChapterText,
  metrics: ReaderTextMetrics,
  layout: TextLayout,
  pages: ReaderTextPage[],
  pace: ReaderLayoutPace,
  known?: Pick<ReaderMeasuredParagraphs, 'at' | 'find' | 'release'>,
): Generator<'page' | 'paragraph', void> {
  const { paragraphs } = chapter
  const { width, chapterEndMinHeight } = metrics
  const index = indexReaderChapter(chapter, metrics)
  const measured = known ?? new ReaderMeasuredParagraphs(paragraphs, index, metrics, layout, pace)
  // Neighbouring positions ask for the same paragraphs below them, so each height is worked out
  // once; a height of 0 is kept too.
  const heights = new Map<ReaderChapterParagraph, number>()
  const heightOf = (paragraph: ReaderChapterParagraph) => {
    const height = heights.get(paragraph) ?? heightAlone(paragraph, chapter, metrics, layout, measured.find(paragraph))
    heights.set(paragraph, height)
    return height
  }
  const { slot, illustrationCaps } = planReaderHeaderImage(chapter, metrics, layout, heightOf)
  const heading = headingWithImage(chapter.heading, slot)
  const headingHeight = heading ? measureReaderChapterHeadingHeight(heading, metrics, layout) : 0
  const page = new ReaderPageBuilder(pages, chapter.chapterId, heading, headingHeight, metrics)
  // Blank paragraphs at the end don't count, so the chapter ends at its last picture, text or
  // card; -1 if it has none.
  const last = paragraphs.findLastIndex(
    ({ illustration, body, paragraphIndex }) => illustration || body !== '' || index.cards.has(paragraphIndex),
  )
  /** The room that captions take below what stands at a position: they stay with it. */
  const captionsBelow = (position: number) => {
    let height = 0
    for (const [offset, paragraph] of paragraphs.slice(position + 1).entries()) {
      if (paragraph.format?.blockKind !== 'caption') break
      // `offset` starts at 0 for the paragraph after `position`, so `position + offset` is the one
      // just above this caption.
      height += readerParagraphGap(paragraph, paragraphs[position + offset]!)
      height += heightOf(paragraph)
    }
    // Long captions may claim no more than half a page.
    return Math.min(height, metrics.pageHeight / 2)
  }
  /** The room that the chapter takes below a position, where so little is left that it would look lost on a page alone. */
  const remainderBelow = (position: number) => {
    const most = readerLostHeight(metrics)
    let height = 0
    // With `last` at 10, position 6 still adds up the four paragraphs below it, while position 5
    // gives 0 without measuring any.
    if (last - position > 4) return 0
    for (let next = position + 1; next <= last && height <= most; next++) {
      height += readerParagraphGap(paragraphs[next]!, paragraphs[next - 1]!)
      height += heightOf(paragraphs[next]!)
    }
    return height <= most ? height : 0
  }
  try {
    for (const position of paragraphs.keys()) {
      // Comes before the next paragraph is measured, so a driver that stops here has the previous
      // one placed in full.
      if (position > 0) yield 'paragraph'
      const { paragraph, format, cards, text } = measured.at(position)
      const { paragraphIndex, illustration, body } = paragraph
      const remainder = text ? remainderBelow(position) : 0
      // With a minimum of 100 for the chapter's end, a short remainder of 40 reserves 140, the
      // last paragraph reserves 100, and text with more of the chapter below it reserves nothing.
      const endReserve = position === last || remainder > 0 ? remainder + Math.max(0, chapterEndMinHeight) : 0
      if (illustration) {
        const slice = readerIllustrationSlice(paragraph, format, illustration)
        const cap = illustrationCaps.get(paragraphIndex) ?? Number.POSITIVE_INFINITY
        yield* placeReaderIllustration(page, slice, { reserve: endReserve + captionsBelow(position), cap, width })
      } else if (text) {
        yield* placeReaderText(page, text, { following: paragraphs[position + 1], cards, endReserve, metrics })
      } else {
        if (isReaderIndependentBlock(format, body)) {
          const footnotes = index.trailingFootnotes.get(paragraphIndex) ?? []
          const slice = readerBlockSlice(paragraph, format)
          yield* placeReaderBlock(page, slice, { footnotes, reserve: captionsBelow(position), metrics, layout })
        }
        yield* placeReaderCards(page, paragraphIndex, cards)
      }
    }
  } finally {
    // Also runs when the driver calls `return()` at a pause, so the current batch is let go.
    // `finish` is then skipped, and no page is marked as the chapter's end.
    measured.release()
  }
  page.finish()
}

/** A heading that would consist of nothing but a picture goes with it when there is no room. */
function headingWithImage(heading: ReaderChapterHeading | null, slot: number): ReaderChapterHeading | null {
  if (!heading) return null
  const isOnlyImage = heading.headerImage !== null && heading.displayNumber < 1 && heading.title === ''
  // A heading with a number or a title stays even without room for its picture, which then gets a
  // height of 0.
  return slot === 0 && isOnlyImage ? null : ReaderChapterHeading.withImageHeight(heading, slot)
}

/** The height of a paragraph on a page that never ends. One that lies among others that are measured isn't measured again. */
function heightAlone(
  paragraph: ReaderChapterParagraph,
  chapter: ReaderChapterText,
  metrics: ReaderTextMetrics,
  layout: TextLayout,
  measured: ReaderMeasuredParagraph | undefined,
): number {
  const pages: ReaderTextPage[] = []
  // Tall enough to take the paragraph on one page, so its height is what is missing from the page:
  // 999,880 left means 120.
  const firstPageHeight = 1_000_000
  const alone = { ...chapter, heading: null, paragraphs: [paragraph] }
  const pace = { isHurried: true, batchTime: Number.POSITIVE_INFINITY }
  // The batch belongs to the outer run, which still needs it, so this run must not release it.
  const known = measured && { at: () => measured, find: () => measured, release: () => {} }
  // The empty body drives the layout to its end; the pauses mean nothing here.
  for (const _ of layOutReaderChapter(alone, { ...metrics, firstPageHeight }, layout, pages, pace, known));
  // A paragraph that takes no room leaves no page behind and counts as 0.
  return pages[0] ? firstPageHeight - pages[0].remainingHeight : 0
}
