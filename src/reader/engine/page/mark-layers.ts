import { browserTextLayout } from '../layout/browser-text-layout'
import { buildParagraph } from '../layout/paragraph-markup'
import { measureSingleLines } from '../layout/single-lines'
import type { LaidOutText } from '../layout/text-layout'
import type { TextParagraph } from '../layout/text-paragraph'
import { readerEm } from '../typography/paragraph-space'
import { readerReadingOverhang, readerReadingStyle, readerReadingsOf } from '../typography/readings'
import type { ReaderTextSlice } from '../values/text-page'
import { lineBoxes } from './line-boxes'
import { readerMarkPath } from './mark-path'
import type { PaintedRange } from './painted-ranges'
import styles from './shown-text.module.css'

/** Elements painted behind the letters of a text, and in front of them. */
export interface MarkLayers {
  readonly under: readonly Element[]
  readonly over: readonly Element[]
}

interface Shown {
  readonly slice: ReaderTextSlice
  readonly paragraph: TextParagraph
  readonly text: LaidOutText
}

export function markLayers(shown: Shown, ranges: readonly PaintedRange[]): MarkLayers {
  const { slice, paragraph, text } = shown
  const em = readerEm(paragraph.style, paragraph.textScale)
  const paths = ranges.map(({ start, end, paint, hue }) => {
    const path = pathElement(styles[paint]!, readerMarkPath(paint, lineBoxes(text, start, end), em))
    if (hue !== null) path.style.setProperty('--hue', hue)
    return { path, isFill: paint === 'fill' }
  })
  const dots = emphasisDots(slice, text, em)
  const fills = paths.filter(({ isFill }) => isFill).map(({ path }) => path)
  const lines = paths.filter(({ isFill }) => !isFill).map(({ path }) => path)
  if (dots !== '') lines.push(pathElement(styles.dots!, dots))
  return { under: drawing(fills, em), over: [...drawing(lines, em), ...readings(shown, em)] }
}

const svg = <Name extends keyof SVGElementTagNameMap>(name: Name) =>
  document.createElementNS('http://www.w3.org/2000/svg', name)

function pathElement(className: string, path: string): SVGPathElement {
  const element = svg('path')
  element.setAttribute('class', className)
  element.setAttribute('d', path)
  return element
}

function drawing(paths: readonly SVGPathElement[], em: number): readonly Element[] {
  if (paths.length === 0) return []
  const element = svg('svg')
  element.setAttribute('class', styles.marks!)
  element.ariaHidden = 'true'
  element.style.fontSize = `${em}px`
  element.append(...paths)
  return [element]
}

/**
 * How characters are read, in small letters above them. The browser's own element for it would move the lines apart, and
 * differently from one browser to the next.
 */
function readings({ slice, paragraph, text }: Shown, em: number): readonly Element[] {
  const spans = readerReadingsOf(slice.inlineStyles)
  if (spans.length === 0) return []
  const { style, direction, textScale } = paragraph
  const rubyStyle = readerReadingStyle(style)
  const texts = spans.map(({ rubyText }) => rubyText)
  const sizes = measureSingleLines(texts, rubyStyle, direction, browserTextLayout)
  return spans.flatMap(({ startOffset, endOffset }, index) => {
    const [base] = lineBoxes(text, startOffset, endOffset)
    if (!base) return []
    const width = sizes[index]!.width * textScale
    const height = sizes[index]!.height * textScale
    const pieces = [{ text: texts[index]! }]
    const { element } = buildParagraph({ pieces, style: rubyStyle, direction, align: 'center', width: null, textScale })
    const left = (base.left + base.right - width) / 2
    element.classList.add(styles.ruby!)
    element.ariaHidden = 'true'
    const margin = readerReadingOverhang * em
    element.style.left = `${Math.max(-margin, Math.min(left, (paragraph.width ?? width) - width + margin))}px`
    element.style.top = `${Math.max(base.top, base.letterTop - height - 0.03 * em)}px`
    return [element]
  })
}

/** In ems. */
const radius = 0.065

const undotted = /[\n \u3000\ufffc]/

/** A path of points, one above each character that the source edition stresses so. */
function emphasisDots({ inlineStyles, text }: ReaderTextSlice, laidOut: LaidOutText, em: number): string {
  let path = ''
  for (const { kind, startOffset, endOffset } of inlineStyles) {
    if (kind !== 'bouten') continue
    let start = startOffset
    for (const character of text.slice(startOffset, endOffset)) {
      const end = start + character.length
      const [box] = undotted.test(character) ? [] : lineBoxes(laidOut, start, end)
      if (box) {
        const top = Math.max(box.top + radius * em, box.letterTop - 0.13 * em)
        path += `M${(box.left + box.right) / 2} ${top}h0`
      }
      start = end
    }
  }
  return path
}
