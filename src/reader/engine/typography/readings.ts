import type { ReaderInlineStyleSpan } from '../../../api/reader/chapter/inline-style-span'
import type { TextDirection, TextStyle } from '../../look/text-style'
import { measureSingleLines } from '../layout/single-lines'
import type { TextLayout } from '../layout/text-layout'

/** Small letters above some characters that tell how these are read. */
export type ReaderReading = ReaderInlineStyleSpan & { readonly rubyText: string }

const size = 0.48
/** How far a reading may stand out over characters without one, or into the page's margin: one of its own letters. */
export const readerReadingOverhang = size
/** Between two readings. Both in ems of the text. */
const gap = 0.12

export const readerReadingStyle = (style: TextStyle): TextStyle => ({
  ...style,
  fontSize: size * (style.fontSize ?? 16),
  lineHeight: 1,
  color: 'var(--reader-text-secondary)',
  underline: undefined,
})

export const readerReadingsOf = (spans: readonly ReaderInlineStyleSpan[]): readonly ReaderReading[] =>
  spans.filter(
    (span): span is ReaderReading => span.rubyText !== null && (span.kind === 'ruby' || span.kind === 'gaiji_note'),
  )

/** Room that is kept free beside characters, by the offset at which they begin or end. */
export interface ReaderReadingRoom {
  readonly before: ReadonlyMap<number, number>
  readonly after: ReadonlyMap<number, number>
}

interface Surroundings {
  readonly paragraphStyle: TextStyle
  readonly direction: TextDirection
  readonly textScale: number
  readonly layout: TextLayout
}

/** Moves characters apart where their readings would be printed over each other. */
export function readerReadingRoom(
  text: string,
  spans: readonly ReaderInlineStyleSpan[],
  { paragraphStyle, direction, textScale, layout }: Surroundings,
): ReaderReadingRoom | null {
  const readings = readerReadingsOf(spans).toSorted((a, b) => a.startOffset - b.startOffset)
  if (readings.length === 0) return null
  const em = (paragraphStyle.fontSize ?? 16) * textScale
  const widthsOf = (texts: readonly string[], style: TextStyle) =>
    measureSingleLines(texts, style, direction, layout).map(({ width }) => width * textScale)
  const bases = readings.map(({ startOffset, endOffset }) => text.slice(startOffset, endOffset))
  const gaps = readings.slice(1).map(({ startOffset }, index) => text.slice(readings[index]!.endOffset, startOffset))
  // A reading never reaches further than over a few characters.
  const near = gaps.map((between) => (/^[^\n]{0,4}$/.test(between) ? between : null))
  const widths = widthsOf([...bases, ...near.map((between) => between ?? '')], paragraphStyle)
  const overhangs = widthsOf(
    readings.map(({ rubyText }) => rubyText),
    readerReadingStyle(paragraphStyle),
  ).map((width, index) => (width - widths[index]!) / 2)

  const before = new Map<number, number>()
  const after = new Map<number, number>()
  for (const [index, { startOffset, endOffset }] of readings.entries()) {
    const overhang = overhangs[index]!
    const own = Math.max(0, overhang - readerReadingOverhang * em)
    const next = readings[index + 1]
    const nextOverhang = overhangs[index + 1] ?? 0
    const nextOwn = Math.max(0, nextOverhang - readerReadingOverhang * em)
    const isNear = next !== undefined && near[index] !== null && next.startOffset >= endOffset
    const free = isNear ? widths[bases.length + index]! + own + nextOwn : Number.POSITIVE_INFINITY
    const more = Math.max(0, overhang + nextOverhang + gap * em - free)
    if (own > 0) before.set(startOffset, own)
    if (own + more > 0) after.set(endOffset, own + more)
  }
  return { before, after }
}
