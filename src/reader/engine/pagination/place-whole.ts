import type { ReaderFootnote } from '../../../api/reader/chapter/footnote'
import { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import type { TextLayout } from '../layout/text-layout'
import type { ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderIllustrationSlice } from '../values/text-page'
import { measureReaderTypographyBlockHeight } from './blocks/block-height'
import { measureReaderFootnoteBadges } from './footnote-badge'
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
  const isGlyph = ReaderParagraphFormat.isInlineGlyph(format)
  const heightWithin = (room: number) =>
    readerIllustrationHeight(illustration, isGlyph, room > reserve ? room - reserve : room, width)
  const natural = heightWithin(page.pageHeight)
  let height = page.isFirstPage ? Math.min(natural, cap) : natural
  const room = page.roomFor(paragraphIndex, format) - reserve
  if (!page.isEmpty && height > room) {
    if (!isGlyph && room >= leastShare * height) height = room
    else {
      page.commit()
      yield 'page'
      // A heading may have come along.
      height = heightWithin(page.roomFor(paragraphIndex, format))
    }
  }
  page.add({ ...slice, illustrationHeight: height }, height)
}

/** Puts a table or another block on the page, or on the next one, with the row of its footnotes. */
export function* placeReaderBlock(
  page: ReaderPageBuilder,
  slice: ReturnType<typeof readerBlockSlice>,
  footnotes: readonly ReaderFootnote[],
  metrics: ReaderTextMetrics,
  layout: TextLayout,
): ReaderPageBreaks {
  const { baseStyle, textDirection, textScale } = metrics
  const badges = measureReaderFootnoteBadges(footnotes, baseStyle, textDirection, textScale, layout)
  const footnoteRow = badges.length === 0 ? 0 : Math.max(...badges.map(({ height }) => height)) + 8
  const heightWithin = (room: number) =>
    measureReaderTypographyBlockHeight(slice, metrics, Math.max(1, room - footnoteRow), layout)
  let height = heightWithin(page.pageHeight)
  if (!page.isEmpty && height + footnoteRow > page.roomFor(slice.paragraphIndex, slice.format)) {
    page.commit()
    yield 'page'
    height = heightWithin(page.roomFor(slice.paragraphIndex, slice.format))
  }
  page.add({ ...slice, blockHeight: height }, height + footnoteRow)
  page.addFootnotes(footnotes)
}
