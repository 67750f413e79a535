import { measureTexts } from '../layout/text-layout'
import type { TextPiece } from '../layout/text-paragraph'
import { readerClampedSourceInset, readerParagraphStartInset } from '../typography/paragraph-space'
import type { ReaderSourceSetting } from './source-setting'

/** A part of a text that stands in from the start by a width of its own. */
export interface ReaderFlowLine {
  readonly inset: number
  readonly pieces: readonly TextPiece[]
  /** Room for it; it may take several lines. */
  readonly width: number
  readonly height: number
}

interface Part {
  readonly start: number
  readonly end: number
  readonly inset: number
}

/** Text whose lines stand in as they did in the source edition, and differently where they are carried over. */
export function readerSourceFlow(setting: ReaderSourceSetting): readonly ReaderFlowLine[] {
  const lines = partsOf(setting).map(({ start, end, inset }) => ({
    inset,
    // An empty line keeps its height.
    pieces: start === end ? [{ text: '\u200b' }] : setting.sourcePieces(start, end),
    width: setting.width - inset,
  }))
  const paragraphs = lines.map(({ pieces, width }) => setting.paragraph(pieces, width))
  const heights = measureTexts(setting.layout, paragraphs, (texts) => texts.map(({ height }) => height))
  return lines.map((line, index) => ({ ...line, height: heights[index]! }))
}

function partsOf(setting: ReaderSourceSetting): readonly Part[] {
  const lines = insetLines(setting)
  const carried = lines.filter(({ inset, carriedInset }) => inset !== carriedInset)
  const paragraphs = carried.map(({ start, end, inset }) =>
    setting.paragraph(setting.sourcePieces(start, end), setting.width - inset),
  )
  const firstEnds = measureTexts(setting.layout, paragraphs, (texts) => texts.map((text) => text.lineEnd(0)))
  const cuts = new Map(carried.map(({ start }, index) => [start, start + firstEnds[index]!]))
  return lines.flatMap(({ start, end, inset, carriedInset }) => {
    const cut = cuts.get(start) ?? end
    return cut < end
      ? [
          { start, end: cut, inset },
          { start: cut, end, inset: carriedInset },
        ]
      : [{ start, end, inset }]
  })
}

/** The lines of the source, each with the inset of its beginning and that of what doesn't fit beside it. */
function insetLines({ block, baseStyle, em, width, sourceLayout, textScale, layout }: ReaderSourceSetting) {
  const { firstIndent, hangingIndent, lineIndents } = sourceLayout ?? {}
  const usual = readerParagraphStartInset(block.format, baseStyle, textScale, layout)
  return linesOf(block.blockText).map((line, index) => {
    const inset = usual + em * (lineIndents?.[index] ?? 0)
    return {
      ...line,
      inset: readerClampedSourceInset(inset + (index === 0 ? em * (firstIndent ?? 0) : 0), width),
      carriedInset: readerClampedSourceInset(inset + em * (hangingIndent ?? 0), width),
    }
  })
}

function linesOf(text: string) {
  const lines: { readonly start: number; readonly end: number }[] = []
  let start = 0
  for (const { index, 0: feed } of text.matchAll(/\r\n|[\r\n]/g)) {
    lines.push({ start, end: index })
    start = index + feed.length
  }
  return [...lines, { start, end: text.length }]
}
