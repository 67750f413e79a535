import type { ReaderFootnote } from '../../../api/reader/chapter/text-marks'
import { knownBlockParts } from '../blocks/bring-blocks'
import type { TextLayout } from '../layout/text-layout'
import { measureReaderFootnoteBadges } from '../page/footnote-badge-size'
import type { ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderIllustrationSlice } from '../values/text-page'
import { readerIllustrationHeight } from './illustration-height'
import type { ReaderPageBreaks, ReaderPageBuilder } from './page-builder'
import type { readerBlockSlice } from './whole-slice'

/** Rather a picture somewhat smaller than a page left half empty. */
const leastShare = 0.6

/**
 * Puts a picture on the page, or on the next one. `reserve` is what must stay free below it; `cap` is the most it may
 * take on a chapter's first page.
 */
export function* placeReaderIllustration(
  page: ReaderPageBuilder,
  slice: Omit<ReaderIllustrationSlice, 'illustrationHeight'>,
  { reserve, cap, width }: { readonly reserve: number; readonly cap: number; readonly width: number },
): ReaderPageBreaks {
  const { illustration, paragraphIndex, format } = slice
  const isGlyph = format?.isInlineGlyph ?? false
  const heightHere = () => {
    const limit = page.pageHeight > reserve ? page.pageHeight - reserve : page.pageHeight
    return readerIllustrationHeight(illustration, isGlyph, limit, width)
  }
  const roomHere = () => page.roomFor(paragraphIndex, format) - reserve
  let height = page.isFirstPage ? Math.min(heightHere(), cap) : heightHere()
  // A heading may come along to the next page, and leave too little room there as well.
  while (!page.isEmpty && height > roomHere()) {
    if (!isGlyph && roomHere() >= leastShare * height) height = roomHere()
    else {
      page.commit()
      yield 'page'
      height = heightHere()
    }
  }
  page.add({ ...slice, illustrationHeight: height }, height)
}

interface BlockSurroundings {
  readonly footnotes: readonly ReaderFootnote[]
  /** What must stay free below it. */
  readonly reserve: number
  readonly metrics: ReaderTextMetrics
  readonly layout: TextLayout
}

/** Puts a table or another block on the page, or on the next one, with the row of its footnotes. */
export function* placeReaderBlock(
  page: ReaderPageBuilder,
  slice: ReturnType<typeof readerBlockSlice>,
  { footnotes, reserve, metrics, layout }: BlockSurroundings,
): ReaderPageBreaks {
  const { baseStyle, textDirection, textScale } = metrics
  const badges = measureReaderFootnoteBadges(footnotes, baseStyle, textDirection, textScale, layout)
  const footnoteRow = badges.length === 0 ? 0 : Math.max(...badges.map(({ height }) => height)) + 8
  const { measureReaderTypographyBlockHeight } = knownBlockParts()!
  const heightWithin = (room: number) =>
    measureReaderTypographyBlockHeight(slice, metrics, Math.max(1, room - footnoteRow - reserve), layout)
  let height = heightWithin(page.pageHeight)
  while (!page.isEmpty && height + footnoteRow + reserve > page.roomFor(slice.paragraphIndex, slice.format)) {
    page.commit()
    yield 'page'
    height = heightWithin(page.roomFor(slice.paragraphIndex, slice.format))
  }
  page.add({ ...slice, blockHeight: height }, height + footnoteRow)
  page.addFootnotes(footnotes)
}
