import type { LineBox } from './line-boxes'
import type { ReaderPaint } from './painted-ranges'

/** In ems. A wave swings so far, its lines are so thick. */
const amplitude = 0.125
const strokeWidth = 0.0625
const halfWave = 0.1875

/** The path that paints a mark on the lines it covers, in the paragraph's coordinates. */
export function readerMarkPath(paint: ReaderPaint, boxes: readonly LineBox[], em: number): string {
  if (paint === 'fill') return boxes.map(rectangle).join('')
  const isWavy = paint === 'ownExplain' || paint === 'publicExplain'
  return boxes.map((box) => (isWavy ? wave : line)(box, lineBelow(box, em), em)).join('')
}

const rectangle = ({ left, right, top, bottom }: LineBox) => `M${left} ${top}H${right}V${bottom}H${left}Z`

/** Close below the letters, but within their line: the tall letters of some scripts reach into the next one. */
const lineBelow = ({ letterBottom, bottom }: LineBox, em: number): number =>
  Math.min(letterBottom + amplitude * em, bottom - (amplitude + strokeWidth) * em) +
  ((amplitude + strokeWidth) / 2) * em

const line = ({ left, right }: LineBox, y: number) => `M${left} ${y}H${right}`

function wave({ left, right }: LineBox, y: number, em: number): string {
  const count = Math.max(1, Math.round((right - left) / (halfWave * em)))
  const step = (right - left) / count
  const swings = Array.from({ length: count }, (_, index) => {
    const height = (index % 2 === 0 ? -1 : 1) * amplitude * em
    return `q${step / 2} ${height} ${step} 0`
  })
  return `M${left} ${y}${swings.join('')}`
}
