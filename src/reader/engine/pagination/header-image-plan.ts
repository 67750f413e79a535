import type { ReaderChapterParagraph } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import { knownBlockParts } from '../blocks/bring-blocks'
import type { TextLayout } from '../layout/text-layout'
import {
  measureReaderChapterHeadingHeight,
  readerChapterHeaderImageHeight,
  readerChapterHeadingSpace,
} from '../page/chapter-heading-height'
import { readerParagraphGap, readerSourceLineHeight } from '../typography/paragraph-space'
import { hasReaderReadings, readerParagraphBaseStyle } from '../typography/paragraph-style'
import { ReaderChapterHeading } from '../values/chapter-heading'
import type { ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderChapterText } from './chapter-text'
import { readerIllustrationHeight } from './illustration-height'
import { isReaderIndependentBlock, readerSourceBlockFormat } from './paragraph-kind'
import { readerBlockSlice } from './whole-slice'

/** How tall the header image may be, and the most that pictures of the chapter's opening may take below it. */
export interface ReaderHeaderImagePlan {
  /** 0: the image is left out. */
  readonly slot: number
  /** By paragraph index. */
  readonly illustrationCaps: ReadonlyMap<number, number>
}

/** The least that a picture may shrink to, so that another has room beside it. */
const leastPicture = 0.6

/**
 * Plans a first page that holds the heading, its image and the chapter's opening words. `heightOf` returns the height
 * of a text paragraph that stands alone.
 */
export function planReaderHeaderImage(
  chapter: ReaderChapterText,
  metrics: ReaderTextMetrics,
  layout: TextLayout,
  heightOf: (paragraph: ReaderChapterParagraph) => number,
): ReaderHeaderImagePlan {
  const { heading } = chapter
  const noCaps = new Map<number, number>()
  if (!heading?.headerImage) return { slot: 0, illustrationCaps: noCaps }
  const { width, firstPageHeight } = metrics
  const target = readerChapterHeaderImageHeight(firstPageHeight, width)
  const least = Math.ceil(target * 0.5)
  const opening = measureOpening(chapter, metrics, layout, heightOf)
  const withoutImage = ReaderChapterHeading.withImageHeight(heading, 0)
  const headingHeight = measureReaderChapterHeadingHeight(withoutImage, metrics, layout)
  const room = firstPageHeight - headingHeight - readerChapterHeadingSpace.belowImage - opening.height - 1
  const pictures = opening.pictures.reduce((sum, { height }) => sum + height, 0)
  if (least <= room - pictures) {
    return { slot: Math.min(target, Math.floor(room - pictures)), illustrationCaps: noCaps }
  }
  if (least > room - leastPicture * pictures) return { slot: 0, illustrationCaps: noCaps }
  const caps = opening.pictures.map(({ paragraphIndex, height }): [number, number] => [
    paragraphIndex,
    Math.floor((height * (room - least)) / pictures),
  ])
  return { slot: least, illustrationCaps: new Map(caps) }
}

/**
 * What has to stand below the heading: the front matter that opens the chapter, and the beginning of the first ordinary
 * paragraph. Pictures are told apart, since they can give way.
 */
function measureOpening(
  { paragraphs }: ReaderChapterText,
  metrics: ReaderTextMetrics,
  layout: TextLayout,
  heightOf: (paragraph: ReaderChapterParagraph) => number,
) {
  const { firstPageHeight, width, chapterEndMinHeight } = metrics
  const pictures: { readonly paragraphIndex: number; readonly height: number }[] = []
  const last = paragraphs.findLast(({ illustration, body }) => illustration || body !== '')
  let height = 0
  let previous: Parameters<typeof readerParagraphGap>[1] = { format: null, paragraphIndex: null }
  for (const paragraph of paragraphs) {
    const { illustration, body, paragraphIndex } = paragraph
    const format = readerSourceBlockFormat(paragraph)
    const isBlock = isReaderIndependentBlock(format, body)
    if (!illustration && !isBlock && body === '') continue
    const isFront = format?.sourceLayout?.role === 'chapter_front'
    const reserve = paragraph === last && !isBlock ? Math.max(0, chapterEndMinHeight) : 0
    height += readerParagraphGap({ format, paragraphIndex }, previous) + reserve
    if (illustration) {
      const isGlyph = format?.isInlineGlyph ?? false
      const natural = readerIllustrationHeight(illustration, isGlyph, firstPageHeight - reserve, width)
      if (isGlyph) height += natural
      else pictures.push({ paragraphIndex, height: natural })
    } else if (isBlock) {
      const { measureReaderTypographyBlockHeight } = knownBlockParts()!
      const block = readerBlockSlice(paragraph, format)
      height += measureReaderTypographyBlockHeight(block, metrics, firstPageHeight, layout)
    } else {
      height += isFront ? heightOf(paragraph) : twoLines(paragraph, format, metrics)
    }
    if (!isFront) break
    previous = { format, paragraphIndex }
  }
  return { height, pictures }
}

function twoLines(
  { inlineStyles }: ReaderChapterParagraph,
  format: ReaderParagraphFormat | null,
  { baseStyle, textScale }: ReaderTextMetrics,
): number {
  const line = readerSourceLineHeight(
    readerParagraphBaseStyle(baseStyle, format, hasReaderReadings(inlineStyles)),
    textScale,
  )
  return 2 * line + readerSourceLineHeight(baseStyle, textScale) * (format?.sourceLayout?.spaceBefore ?? 0)
}
