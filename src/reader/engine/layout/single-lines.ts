import type { TextDirection, TextStyle } from '../../look/text-style'
import { MeasureMemo } from './measure-memo'
import { measureTexts, type TextLayout } from './text-layout'

export interface SingleLine {
  readonly width: number
  readonly height: number
  /** From the top. */
  readonly baseline: number
}

const known = new MeasureMemo<SingleLine>(512)

/** Measures short texts that a page shows again and again, such as marks and counts, all unknown ones at once. */
export function measureSingleLines(
  texts: readonly string[],
  style: TextStyle,
  direction: TextDirection,
  layout: TextLayout,
): readonly SingleLine[] {
  const key = (text: string) => `${text} ${direction} ${JSON.stringify(style)}`
  const lines = new Map(texts.map((text) => [text, known.get(key(text), text, style)]))
  const missing = [...lines.keys()].filter((text) => lines.get(text) === undefined)
  if (missing.length > 0) {
    const common = { style, direction, align: 'start', width: null, textScale: 1 } as const
    const paragraphs = missing.map((text) => ({ ...common, pieces: [{ text }] }))
    const measured = measureTexts(layout, paragraphs, (all) =>
      all.map(({ width, height, lines: [line] }) => ({ width, height, baseline: line?.baseline ?? 0 })),
    )
    for (const [index, text] of missing.entries()) {
      lines.set(text, measured[index]!)
      known.set(key(text), text, style, measured[index]!)
    }
  }
  return texts.map((text) => lines.get(text)!)
}
