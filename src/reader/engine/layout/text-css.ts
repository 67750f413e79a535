import type { TextStyle } from '../../look/text-style'
import { isInlineBox, type TextParagraph } from './text-paragraph'

/** What a style says, as CSS declarations. */
export function textCss(style: TextStyle, textScale: number): string {
  let css = ''
  if (style.fontSize !== undefined) css += `font-size:${style.fontSize * textScale}px;`
  if (style.lineHeight !== undefined) css += `line-height:${style.lineHeight};`
  // Japanese lines never begin with a small kana or a sign that lengthens a vowel.
  if (style.locale !== undefined) css += `line-break:${/^ja\b/.test(style.locale) ? 'strict' : 'auto'};`
  if (style.fontFamily !== undefined) css += `font-family:${style.fontFamily};`
  if (style.fontWeight !== undefined) css += `font-weight:${style.fontWeight};`
  if (style.italic !== undefined) css += `font-style:${style.italic ? 'italic' : 'normal'};`
  if (style.letterSpacing !== undefined) css += `letter-spacing:${style.letterSpacing * textScale}px;`
  if (style.fontFeatures?.length) css += `font-feature-settings:${style.fontFeatures.join(',')};`
  if (style.smallCapitals) css += 'font-variant-caps:small-caps;'
  if (style.baselineShift !== undefined) css += `vertical-align:${style.baselineShift * textScale}px;`
  if (style.color !== undefined) css += `color:${style.color};`
  if (style.background !== undefined) css += `background:${style.background};`
  if (style.shadow !== undefined) css += `text-shadow:${style.shadow};`
  if (style.underline) {
    css += `text-decoration:underline ${style.underline.style ?? 'solid'} ${style.underline.color ?? 'currentcolor'};`
  }
  return css
}

/**
 * What a line may be longer than its paragraph is wide. Lines of ideographs often fill it exactly, and the browser rounds
 * up what a line's pieces take, each by a 64th of a pixel: a mark that parts a text into more pieces would push out the
 * last of them.
 */
export const linePlay = 0.25

// Kept spaces that hang over a line's end cost a box each, so they are kept only where there are several in a row.
const spacing = /[ \t]{2}|\t/

export function paragraphCss(paragraph: TextParagraph): string {
  const { pieces, style, direction, align, width, textScale } = paragraph
  const text = pieces.map((piece) => (isInlineBox(piece) ? '' : piece.text)).join('')
  const wrapping = spacing.test(text) ? 'pre-wrap' : 'pre-line'
  const room =
    width === null ? 'width:max-content;white-space:pre' : `width:${width + linePlay}px;white-space:${wrapping}`
  const base = `font:400 ${16 * textScale}px/1.6 var(--ui-face);letter-spacing:0;overflow-wrap:break-word`
  const last = paragraph.stretchesLastLine ? 'text-align-last:justify;' : ''
  return `${base};${room};direction:${direction};text-align:${align};${last}${textCss(style, textScale)}`
}
