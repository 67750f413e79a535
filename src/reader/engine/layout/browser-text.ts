import { evenLines } from './even-lines'
import { fontRoom } from './font-room'
import { fitsIn, lineRooms } from './line-room'
import { nodeRects } from './node-rects'
import { buildParagraph, type ParagraphMarkup } from './paragraph-markup'
import type { LaidOutText, TextBox, TextLine } from './text-layout'
import { isInlineBox, pieceLength, type TextParagraph } from './text-paragraph'
import { unevenLines } from './uneven-lines'

/** A paragraph in the browser's own layout: hidden while its lines are counted, or mounted where it is read. */
export class BrowserText implements LaidOutText {
  /** Mount this to show the paragraph. */
  readonly element: HTMLElement
  /** The elements that keep room for the paragraph's boxes, in order and empty. */
  readonly boxElements: readonly HTMLElement[]

  readonly #markup: ParagraphMarkup
  readonly #starts: readonly number[]
  readonly #length: number
  #lines: readonly TextLine[] | undefined

  constructor(readonly paragraph: TextParagraph) {
    this.#markup = buildParagraph(paragraph)
    this.element = this.#markup.element
    this.boxElements = this.#markup.nodes.filter((node) => node instanceof HTMLElement)
    let length = 0
    this.#starts = paragraph.pieces.map((piece) => {
      const start = length
      length += pieceLength(piece)
      return start
    })
    this.#length = length
  }

  get lines(): readonly TextLine[] {
    this.#lines ??= this.#readLines().slice(0, this.paragraph.maxLines)
    return this.#lines
  }

  get height(): number {
    const last = this.lines.at(-1)
    return last ? last.top + last.height : 0
  }

  get width(): number {
    return this.lines.reduce((width, line) => Math.max(width, line.width), 0)
  }

  lineEnd(line: number): number {
    if (line >= this.lines.length - 1) return this.#length
    const { top } = this.element.getBoundingClientRect()
    let low = 0
    let high = this.#length
    while (low < high) {
      const middle = (low + high) >> 1
      if (this.#findLine(middle, top) > line) high = middle
      else low = middle + 1
    }
    // The spaces at which a line was broken have no place in either line.
    while (this.#characterAt(low) === ' ') low++
    const feed = /\r\n$|[\r\n]$/.exec(this.#characterAt(low - 2) + this.#characterAt(low - 1))
    return low - (feed?.[0].length ?? 0)
  }

  lineOf(offset: number): number {
    return this.#findLine(offset, this.element.getBoundingClientRect().top)
  }

  boxes(start: number, end: number): readonly TextBox[] {
    const { left, top } = this.element.getBoundingClientRect()
    return this.#rects(start, end)
      .filter((rect) => rect.width > 0)
      .map((rect) => ({
        left: rect.left - left,
        top: rect.top - top,
        right: rect.right - left,
        bottom: rect.bottom - top,
      }))
  }

  offsetAt(x: number, y: number): number {
    const line = this.#lineAt(y)
    let nearest = line === 0 ? 0 : this.lineEnd(line - 1)
    let distance = Number.POSITIVE_INFINITY
    for (let offset = nearest; offset <= this.lineEnd(line); offset++) {
      const caret = this.caret(offset)
      const away = Math.abs(caret.left - x)
      if (away >= distance || this.#lineAt((caret.top + caret.bottom) / 2) !== line) continue
      nearest = offset
      distance = away
    }
    return nearest
  }

  caret(offset: number): TextBox {
    const { left, top, right } = this.element.getBoundingClientRect()
    const character = this.#rects(offset, offset + 1).at(-1)
    // The browser knows which way a character runs. Where a line was broken it also tells the end of the line before.
    const caret = this.#rects(offset, offset).findLast((rect) => !character || rect.top === character.top)
    const rect = caret ?? character ?? new DOMRect(this.paragraph.direction === 'rtl' ? right : left, top, 0, 0)
    return { left: rect.left - left, right: rect.left - left, top: rect.top - top, bottom: rect.bottom - top }
  }

  #readLines(): readonly TextLine[] {
    const { style, textScale } = this.paragraph
    const own = fontRoom(style, textScale)
    const rooms = lineRooms(this.paragraph, own, (other) => fontRoom(other, textScale))
    return rooms.every((room) => fitsIn(room, own))
      ? evenLines(this.element, own)
      : unevenLines(this.paragraph, this.#markup, own, rooms)
  }

  #lineAt(y: number): number {
    return Math.max(
      0,
      this.lines.findLastIndex((line) => line.top <= y),
    )
  }

  /** The line of a character; one that isn't drawn counts to the character before it. `top` is the element's. */
  #findLine(offset: number, top: number): number {
    for (let at = offset; at >= 0; at--) {
      const rect = this.#rects(at, at + 1).at(-1)
      if (rect) return this.#lineAt((rect.top + rect.bottom) / 2 - top)
    }
    return 0
  }

  #characterAt(offset: number): string {
    const index = this.#starts.findLastIndex((start) => start <= offset)
    const piece = this.paragraph.pieces[index]
    return piece && !isInlineBox(piece) ? (piece.text[offset - this.#starts[index]!] ?? '') : ''
  }

  /** The boxes of a range, by the window's coordinates; of an empty range those of a caret. */
  #rects(start: number, end: number): readonly DOMRect[] {
    const { nodes } = this.#markup
    const rects: DOMRect[] = []
    for (const [index, piece] of this.paragraph.pieces.entries()) {
      const from = Math.max(start - this.#starts[index]!, 0)
      const to = Math.min(end - this.#starts[index]!, pieceLength(piece))
      if (from > to || (from === to && start < end)) continue
      const node = nodes[index]!
      rects.push(...(node instanceof HTMLElement ? node.getClientRects() : nodeRects(node, from, to)))
    }
    return rects
  }
}
