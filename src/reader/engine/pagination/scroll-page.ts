/*
 * Turns a chapter into a single page value without dividing it by height. A generator goes through
 * the paragraphs in order and makes slices of each, while footnotes and comment badges are
 * gathered for the page as a whole; a plain function runs it to its end for callers that want the
 * page at once. Lines are measured only for paragraphs with cards to be placed between them, which
 * spares the others the layout. The slices come from the same helpers that the paginator uses, so
 * their offsets mean the same in both ways of reading.
 */
import type { ReaderParagraphCommentBadge } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderFootnote, ReaderInlineAnnotation } from '../../../api/reader/chapter/text-marks'
import { measureText, type TextLayout } from '../layout/text-layout'
import { readerChapterHeaderImageHeight } from '../page/chapter-heading-height'
import { ReaderChapterHeading } from '../values/chapter-heading'
import { type ReaderTextLayoutSpec, ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderPageParagraph, ReaderTextPage, ReaderTextSlice } from '../values/text-page'
import { readerCardPlaces } from './card-lines'
import { indexReaderChapter } from './chapter-index'
import type { ReaderChapterText } from './chapter-text'
import { readerIllustrationHeight } from './illustration-height'
import { isReaderIndependentBlock, readerSourceBlockFormat } from './paragraph-kind'
import { nextSliceStart } from './slice-start'
import { readerTextSlice, stretchesReaderLine } from './slice-text'
import { type ReaderDisplayedText, readerDisplayedText, readerUnaligned, setReaderText } from './text-setting'
import { readerBlockSlice, readerIllustrationSlice } from './whole-slice'

/**
 * The whole chapter as one page, for reading it as a scroll. The views find their own heights; a paragraph is cut only
 * where a card stands between its lines.
 */
export function readerScrollPage(
  chapter: ReaderChapterText,
  metrics: ReaderTextMetrics,
  layout: TextLayout,
): ReaderTextPage {
  const work = layOutReaderScroll(chapter, metrics, layout)
  // The page is the generator's return value, which a `for…of` loop would discard, so `next` is
  // called by hand until it is done.
  for (;;) {
    const { done, value } = work.next()
    if (done) return value
  }
}

/** The same, with a pause before each paragraph: whoever drives it may stop there for a while or for good. */
export function* layOutReaderScroll(
  chapter: ReaderChapterText,
  metrics: ReaderTextMetrics,
  layout: TextLayout,
): Generator<void, ReaderTextPage> {
  const { width, firstPageHeight } = metrics
  const index = indexReaderChapter(chapter, metrics)
  const layoutSpec = ReaderTextMetrics.layoutSpec(metrics)
  const paragraphs: ReaderPageParagraph[] = []
  const commentBadges: ReaderParagraphCommentBadge[] = []
  const footnotes: ReaderFootnote[] = []
  for (const paragraph of chapter.paragraphs) {
    // Stands before any work on the paragraph, so the `continue`s below can't skip a pause. What
    // has been gathered so far is local, and stopping here leaves nothing half finished elsewhere.
    yield
    const { paragraphId, paragraphIndex, commentCount, illustration, body } = paragraph
    const format = readerSourceBlockFormat(paragraph)
    const cards = index.cards.get(paragraphIndex) ?? []
    const trailing = index.trailingFootnotes.get(paragraphIndex) ?? []
    if (illustration) {
      const isGlyph = format?.isInlineGlyph ?? false
      // There is no page to fit the picture into, so 0 stands where the paginator passes the
      // height that limits it.
      const illustrationHeight = readerIllustrationHeight(illustration, isGlyph, 0, width)
      paragraphs.push({ ...readerIllustrationSlice(paragraph, format, illustration), illustrationHeight })
      continue
    }
    if (isReaderIndependentBlock(format, body)) {
      // The paginator measures a block to find its page; here its height stays null, and the cards
      // go on the slice itself.
      paragraphs.push({ ...readerBlockSlice(paragraph, format), blockHeight: null, annotations: cards })
      footnotes.push(...trailing)
      continue
    }
    const text = readerDisplayedText(paragraph, format, index, metrics)
    // Notes without words of their own follow the whole paragraph, so nothing needs to be measured for them.
    const isCut = body !== '' && width > 0 && cards.some((note) => !note.rangeDetached)
    paragraphs.push(
      ...(isCut
        ? cutAtCards(text, cards, layoutSpec, layout)
        : [withCards(readerTextSlice(text, 0, text.source.text.length), cards)]),
    )
    if (body !== '') footnotes.push(...trailing)
    if (commentCount > 0) commentBadges.push({ paragraphId, paragraphIndex, commentCount })
  }
  const imageHeight = readerChapterHeaderImageHeight(firstPageHeight, width)
  // The page is the chapter's first and last at once. Nothing is ever carried over from a page
  // before, so `cards` stays empty.
  return {
    index: 0,
    paragraphs,
    fallbackAnchor: null,
    chapterId: chapter.chapterId,
    heading: chapter.heading && ReaderChapterHeading.withImageHeight(chapter.heading, imageHeight),
    isChapterStart: true,
    isChapterEnd: true,
    remainingHeight: Number.POSITIVE_INFINITY,
    layoutSpec,
    cards: [],
    commentBadges,
    footnotes,
  }
}

/**
 * A new slice comes without annotations; this returns a copy that has them.
 */
const withCards = (slice: ReaderTextSlice, annotations: readonly ReaderInlineAnnotation[]): ReaderTextSlice => ({
  ...slice,
  annotations,
})

/**
 * Cuts one paragraph behind each line that cards follow. It needs a width to break lines by, which
 * the caller checks first.
 */
function cutAtCards(
  displayed: ReaderDisplayedText,
  cards: readonly ReaderInlineAnnotation[],
  spec: ReaderTextLayoutSpec,
  layout: TextLayout,
): readonly ReaderTextSlice[] {
  const setting = setReaderText(displayed, spec, layout)
  // The slices are finished inside the callback, where the broken lines are at hand, and none of
  // them keeps a reference to the layout.
  return measureText(layout, readerUnaligned(setting), (laidOut) => {
    const text = { ...displayed, setting, laidOut }
    const { length } = text.source.text
    const { byLine, rest } = readerCardPlaces(cards, (note) => note, text)
    const slices: ReaderTextSlice[] = []
    let start = 0
    // Each piece begins where the last one ended, so this relies on the lines coming in ascending
    // order.
    for (const [line, after] of byLine) {
      // At least one character is taken, even if skipped spaces have already moved `start` to the
      // line's end, and no more than the text has. With lines of ten characters and cards behind
      // the second and the fourth, the pieces are 0 to 20, 20 to 40 and the rest.
      const end = Math.min(Math.max(laidOut.lineEnd(line), start + 1), length)
      slices.push(withCards(readerTextSlice(text, start, end, stretchesReaderLine(text, start, end, line)), after))
      start = nextSliceStart(text.source.text, end)
    }
    // A card stands behind a line only where text follows it, so there is always a last piece.
    return [...slices, withCards(readerTextSlice(text, start, length), rest)]
  })
}
