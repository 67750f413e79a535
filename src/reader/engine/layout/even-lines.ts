import type { LineRoom } from './line-room'
import { nodeRects } from './node-rects'
import type { TextLine } from './text-layout'

/**
 * Where nothing stands out of a paragraph's lines they are all equally high: its height tells them. Most text is like
 * that, and pages are cut by heights alone, so where the lines begin and end is read only when somebody asks.
 */
export function evenLines(element: HTMLElement, own: LineRoom): readonly TextLine[] {
  const height = own.above + own.below
  const count = Math.round(element.getBoundingClientRect().height / height)
  const sides = new LineSides(element, count)
  return Array.from({ length: count }, (_, index) => new EvenLine(index, height, own.above, sides))
}

class EvenLine implements TextLine {
  constructor(
    private readonly index: number,
    readonly height: number,
    readonly ascent: number,
    private readonly sides: LineSides,
  ) {}

  get top() {
    return this.index * this.height
  }

  get baseline() {
    return this.top + this.ascent
  }

  get left() {
    return this.sides.of(this.index).left
  }

  get width() {
    const { left, right } = this.sides.of(this.index)
    return right - left
  }
}

class LineSides {
  private sides: { left: number; right: number }[] | undefined

  constructor(
    private readonly element: HTMLElement,
    private readonly count: number,
  ) {}

  of(line: number) {
    this.sides ??= this.read()
    return this.sides[line]!
  }

  private read() {
    const box = this.element.getBoundingClientRect()
    const sides = Array.from({ length: this.count }, () => ({ left: box.width, right: 0 }))
    for (const rect of nodeRects(this.element)) {
      const side = sides[Math.floor(((rect.top + rect.height / 2 - box.top) / box.height) * this.count)]
      if (!side) continue
      side.left = Math.min(side.left, rect.left - box.left)
      // Kept spaces hang over the end of a line.
      side.right = Math.min(Math.max(side.right, rect.right - box.left), box.width)
    }
    return sides.map(({ left, right }) => (left < right ? { left, right } : { left: 0, right: 0 }))
  }
}
