import { readerHighlightHue } from '../../look/highlight-color'
import type { DisplayRange, ReaderSliceMark } from './slice-marks'

/** `fill` lies under the words; the others are lines below them, one kind on a word at a time. */
export type ReaderPaint = 'fill' | 'note' | 'mention' | 'term' | 'ownExplain' | 'publicExplain'

export interface PaintedRange extends DisplayRange {
  readonly paint: ReaderPaint
  /** Of highlights; the other marks have a colour of their own. */
  readonly hue: string | null
}

/** Where marks lie over each other, tells which of them is seen on which words. */
export function readerPaintedRanges(marks: readonly ReaderSliceMark[]): readonly PaintedRange[] {
  const cuts = [...new Set(marks.flatMap(({ start, end }) => [start, end]))].sort((a, b) => a - b)
  const ranges: PaintedRange[] = []
  const add = (start: number, end: number, paint: ReaderPaint, hue: string | null) => {
    const open = ranges.findLast((range) => range.paint === paint && range.hue === hue)
    if (open?.end === start) ranges[ranges.indexOf(open)] = { ...open, end }
    else ranges.push({ start, end, paint, hue })
  }
  for (const [index, end] of cuts.slice(1).entries()) {
    const start = cuts[index]!
    const covering = marks.filter((mark) => mark.start <= start && mark.end >= end)
    const highlight = covering.findLast((mark) => mark.kind === 'highlight')?.mark
    const hue = highlight ? readerHighlightHue(highlight.colorKey) : null
    const line = lineOn(covering, highlight?.hasNote ?? false)
    if (hue) add(start, end, 'fill', hue)
    if (line) add(start, end, line, line === 'note' ? hue : null)
  }
  return ranges
}

function lineOn(covering: readonly ReaderSliceMark[], hasNote: boolean): ReaderPaint | null {
  const has = (kind: ReaderSliceMark['kind']) => covering.some((mark) => mark.kind === kind)
  const explains = covering.filter((mark) => mark.kind === 'explain')
  const isOwn = explains.some(({ mark }) => mark.record.mine)
  if (!isOwn && !has('footnote') && has('mention')) return 'mention'
  if (hasNote) return 'note'
  if (isOwn) return 'ownExplain'
  if (has('footnote')) return null
  if (has('term')) return 'term'
  return explains.length > 0 ? 'publicExplain' : null
}
