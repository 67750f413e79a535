import { boxRise } from './line-room'
import { paragraphCss, textCss } from './text-css'
import { type InlineBox, isInlineBox, type TextParagraph, type TextRun } from './text-paragraph'

export interface ParagraphMarkup {
  readonly element: HTMLElement
  /** For each piece its text, which may leave out characters at its start, or the element that keeps a box's room. */
  readonly nodes: readonly (Text | HTMLElement)[]
}

/** French sets signs apart from their words; a line that broke there would begin or end with a lone one. */
const frenchSpaces = /(?<=«) | (?=[;:!?»%])/g

/** Makes the elements of a paragraph: the same ones for counting its lines and for showing them. */
export function buildParagraph(paragraph: TextParagraph): ParagraphMarkup {
  const { pieces, style, textScale } = paragraph
  const element = styled('div', paragraphCss(paragraph), style.locale)
  const nodes = pieces.map((piece, index) => {
    if (isInlineBox(piece)) return element.appendChild(boxElement(piece, (style.fontSize ?? 16) * textScale))
    const words = drawable(piece.text, index === pieces.length - 1)
    const isFrench = /^fr\b/.test(piece.style?.locale ?? style.locale ?? '')
    const text = document.createTextNode(isFrench ? words.replace(frenchSpaces, '\u00a0') : words)
    // An element makes its line taller even when it is empty.
    const run = text.length > 0 ? runElement(text, piece, textScale) : text
    element.append(piece.isTied ? tied(run) : run)
    return text
  })
  const markup = { element, nodes }
  tieToLastWord(paragraph, markup)
  return markup
}

/**
 * Small boxes behind the last word stay on its line: a badge that stands alone seems to belong to nothing. Two at most,
 * so that many find room.
 */
function tieToLastWord({ pieces, width }: TextParagraph, { element, nodes }: ParagraphMarkup) {
  const start = pieces.findLastIndex((piece) => !isInlineBox(piece)) + 1
  const boxes = pieces.slice(start, start + 2).filter(isInlineBox)
  const room = boxes.reduce((sum, box) => sum + box.width, 0)
  if (start === 0 || boxes.length === 0 || (width !== null && room > width / 2)) return
  element.insertBefore(tied(...nodes.slice(start, start + 2)), nodes[start + 2] ?? null)
}

/** Keeps nodes on one line with each other and with what comes before them. */
function tied(...nodes: readonly Node[]): HTMLElement {
  const tie = styled('span', 'white-space:nowrap')
  // In a face of the device: the others would be fetched for it.
  const joiner = styled('span', 'font:0 sans-serif')
  joiner.append('\u2060')
  tie.append(joiner, ...nodes)
  return tie
}

function runElement(text: Text, { style, before = 0, after = 0 }: TextRun, textScale: number): Node {
  const room = before + after > 0 ? `padding-inline:${before}px ${after}px;` : ''
  if (!style && room === '') return text
  const run = styled('span', room + textCss(style ?? {}, textScale), style?.locale)
  run.append(text)
  return run
}

/** A box stands on its bottom edge whatever is drawn in it, since a contained element has no baseline of its own. */
function boxElement(box: InlineBox, em: number): HTMLElement {
  // Room without height is mere distance: no line may break between an indent and the first word.
  if (box.height === 0) return styled('span', `padding-inline-start:${box.width}px`)
  const align = box.align === 'bottom' ? 'bottom' : `${boxRise(box, em) - box.height}px`
  const size = `width:${box.width}px;height:${box.height}px`
  return styled('span', `display:inline-block;contain:layout;${size};vertical-align:${align}`)
}

const models = new Map<string, HTMLElement>()

/** Copies of one element share its parsed style, which the browser then also resolves only once. */
function styled(tag: 'div' | 'span', css: string, locale = ''): HTMLElement {
  const key = `${tag} ${locale} ${css}`
  let model = models.get(key)
  if (!model) {
    model = document.createElement(tag)
    model.setAttribute('style', css)
    if (locale !== '') model.lang = locale
    if (models.size === 64) models.clear()
    models.set(key, model)
  }
  return model.cloneNode() as HTMLElement
}

/**
 * The text as the browser draws it rightly and soon. Joiners at its start stand for white space that became a box: they
 * would be looked for in every typeface, and found in none.
 */
function drawable(text: string, isLast: boolean): string {
  const drawn = text.slice(text.search(/[^\u2060]|$/))
  const lines = drawn.includes('\r') ? drawn.replaceAll('\r\n', ' \n').replaceAll('\r', '\n') : drawn
  // Few typefaces have the other hyphen; browsers also draw this one where they break a word.
  return isLast && lines.endsWith('\u00ad') ? `${lines.slice(0, -1)}-` : lines
}
