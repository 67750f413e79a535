import type { DrawnText } from '../layout/text-audience'
import type { TextBox } from '../layout/text-layout'
import type { ReaderVerticalCell } from './vertical-text-layout'

interface Cell {
  readonly element: Element
  readonly start: number
  readonly end: number
}

/** Vertical text, whose characters stand in squares, for whoever looks for places in it. Its rows count as lines. */
export class VerticalCells implements DrawnText {
  private readonly cells: readonly Cell[]

  /** `elements` are those of the cells, in order. */
  constructor(
    readonly element: HTMLElement,
    readonly content: string,
    cells: readonly ReaderVerticalCell[],
    elements: readonly Element[],
  ) {
    let end = 0
    this.cells = cells.flatMap(({ text, isNote }, index) => {
      // Notes are no part of the text.
      if (isNote) return []
      const start = content.indexOf(text, end)
      end = start + text.length
      return [{ element: elements[index]!, start, end }]
    })
  }

  get lines() {
    const { height = 0 } = this.cells[0]?.element.getBoundingClientRect() ?? {}
    const count = Math.round(this.element.clientHeight / height)
    return Array.from({ length: count }, (_, index) => ({ top: index * height, height }))
  }

  boxes(start: number, end: number): readonly TextBox[] {
    return this.cells.filter((cell) => cell.start < end && cell.end > start).map((cell) => this.boxOf(cell))
  }

  /** The side from which the columns follow each other. */
  caret(offset: number): TextBox {
    const box = this.boxOf(this.cells.find(({ end }) => end > offset) ?? this.cells.at(-1)!)
    const side = getComputedStyle(this.element).direction === 'rtl' ? box.right : box.left
    return { ...box, left: side, right: side }
  }

  offsetAt(x: number, y: number): number {
    let nearest = { offset: 0, distance: Number.POSITIVE_INFINITY }
    for (const cell of this.cells) {
      const { left, right, top, bottom } = this.boxOf(cell)
      // A column first, then a place in it.
      const distance = 1e4 * Math.max(left - x, x - right, 0) + Math.max(top - y, y - bottom, 0)
      if (distance < nearest.distance) nearest = { offset: y < (top + bottom) / 2 ? cell.start : cell.end, distance }
    }
    return nearest.offset
  }

  offsetOf(node: Node, nodeOffset: number): number | null {
    const cell = this.cells.find(({ element }) => element.contains(node))
    return cell ? cell.start + nodeOffset : null
  }

  private boxOf({ element }: Cell): TextBox {
    const origin = this.element.getBoundingClientRect()
    const { left, right, top, bottom } = element.getBoundingClientRect()
    return {
      left: left - origin.left,
      right: right - origin.left,
      top: top - origin.top,
      bottom: bottom - origin.top,
    }
  }
}
