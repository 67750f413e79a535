import { VarnelTypographyState } from '../../../ui/type/typography-state'
import { serifTextStyle, uiTextStyle } from '../../look/design-text-style'
import type { TextStyle } from '../../look/text-style'
import { measureText, type TextLayout } from '../layout/text-layout'
import { readerSourceLineHeight } from '../typography/paragraph-space'
import type { ReaderChapterHeading } from '../values/chapter-heading'
import type { ReaderTextMetrics } from '../values/text-metrics'

/** Gaps below the parts of a chapter's heading, and its short line. */
export const readerChapterHeadingSpace = { belowOrdinal: 12, belowTitle: 20, belowRule: 12, belowImage: 12 } as const
export const readerChapterRule = { width: 40, height: 4 } as const

/** Above the chapter-end mark, and between its short line and its words. */
export const readerChapterEndSpace = { above: 32, belowRule: 16 } as const

/** `locale` is the chapter's. Burmese letters stand so far out of their line that they would cover the one above. */
export const readerChapterTitleStyle = (locale: string | undefined): TextStyle => ({
  ...serifTextStyle('text1', 700, locale),
  ...(/^my\b/.test(locale ?? '') && { lineHeight: 1.8 }),
})

/** Ideographs of the ordinal line stand apart. */
export const readerChapterOrdinalStyle = (): TextStyle => ({
  ...serifTextStyle('text5', 500),
  letterSpacing: VarnelTypographyState.locale.value.lineHeightClass === 'cjk' ? 12 : 0,
})

export const readerChapterEndLabelStyle = (): TextStyle => ({ ...uiTextStyle('text5', 500), letterSpacing: 4 })

export function measureReaderChapterHeadingHeight(
  { displayNumber, title, headerImage, imageHeight }: ReaderChapterHeading,
  { width, textScale, textDirection: direction, baseStyle }: ReaderTextMetrics,
  layout: TextLayout,
): number {
  if (width <= 0) return 0
  const { belowOrdinal, belowTitle, belowRule, belowImage } = readerChapterHeadingSpace
  let height = readerChapterRule.height + belowRule
  if (displayNumber >= 1) height += readerSourceLineHeight(readerChapterOrdinalStyle(), textScale) + belowOrdinal
  if (title !== '') {
    const style = readerChapterTitleStyle(baseStyle.locale)
    const paragraph = { pieces: [{ text: title }], style, direction, align: 'start', width, textScale } as const
    height += measureText(layout, paragraph, (text) => text.height) + belowTitle
  }
  if (headerImage !== null && imageHeight > 0) height += imageHeight + belowImage
  return height
}

/** What a header image takes when nothing presses it. */
export const readerChapterHeaderImageHeight = (firstPageHeight: number, width: number): number =>
  Math.max(0, Math.min(width / (16 / 9), firstPageHeight * 0.4))

/** The mark below a chapter's last words. */
export const measureReaderChapterEndMarkHeight = (textScale: number): number =>
  readerChapterEndSpace.above +
  readerChapterRule.height +
  readerChapterEndSpace.belowRule +
  readerSourceLineHeight(readerChapterEndLabelStyle(), textScale)

/** The bar in the mark's place where a chapter's end offers more. */
export const measureReaderChapterEndBarHeight = (textScale: number): number =>
  Math.max(28, readerSourceLineHeight(readerChapterEndLabelStyle(), textScale)) + 24
