import { evenLines } from './even-lines'
import { fontRoom } from './font-room'
import { fitsIn, lineRooms } from './line-room'
import { buildParagraph, type ParagraphMarkup } from './paragraph-markup'
import type { LaidOutText, TextBox, TextLine } from './text-layout'
import { isInlineBox, type TextParagraph } from './text-paragraph'
import { TextPlaces } from './text-places'
import { unevenLines } from './uneven-lines'

/** A letter that surely stands for itself, behind something that can be seen. */
const plainLetter = /^[^\u2060][A-Za-z\u00c0-\u024f\u3041-\u3096\u30a1-\u30fa\u3400-\u9fff\uac00-\ud7a3]$/

/** A paragraph in the browser's own layout: hidden while its lines are counted, or mounted where it is read. */
export class BrowserText implements LaidOutText {
  /** Mount this to show the paragraph. */
  readonly element: HTMLElement
  /** The elements that keep room for the paragraph's boxes, in order and empty. */
  readonly boxElements: readonly HTMLElement[]

  private readonly markup: ParagraphMarkup
  private readonly places: TextPlaces
  private knownLines: readonly TextLine[] | undefined
  private readonly lineStarts = new Map<number, number>()

  constructor(readonly paragraph: TextParagraph) {
    this.markup = buildParagraph(paragraph)
    this.places = new TextPlaces(paragraph.pieces, this.markup)
    this.element = this.markup.element
    this.boxElements = this.markup.nodes.filter((node) => node instanceof HTMLElement)
  }

  /** The characters by which offsets count; a box is one of them. */
  get content(): string {
    return this.paragraph.pieces.map((piece) => (isInlineBox(piece) ? '\ufffc' : piece.text)).join('')
  }

  get lines(): readonly TextLine[] {
    this.knownLines ??= this.readLines().slice(0, this.paragraph.maxLines)
    return this.knownLines
  }

  get height(): number {
    const last = this.lines.at(-1)
    return last ? last.top + last.height : 0
  }

  get width(): number {
    return this.lines.reduce((width, line) => Math.max(width, line.width), 0)
  }

  lineEnd(line: number): number {
    if (line >= this.lines.length - 1) return this.places.length
    const next = this.lineStarts.get(line + 1) ?? this.findStartOf(line + 1)
    this.lineStarts.set(line + 1, next)
    const characterAt = (offset: number) => this.places.characterAt(offset)
    if (characterAt(next - 1) === '\n') return characterAt(next - 2) === '\r' ? next - 2 : next - 1
    return characterAt(next - 1) === '\r' ? next - 1 : next
  }

  lineOf(offset: number): number {
    return this.progressOf(offset, this.element.getBoundingClientRect()).line
  }

  boxes(start: number, end: number): readonly TextBox[] {
    const { left, top } = this.element.getBoundingClientRect()
    return this.places
      .rects(start, end)
      .filter((rect) => rect.width > 0)
      .map((rect) => ({
        left: rect.left - left,
        top: rect.top - top,
        right: rect.right - left,
        bottom: rect.bottom - top,
      }))
  }

  offsetAt(x: number, y: number): number {
    const line = this.lineAt(y)
    const end = this.lineEnd(line)
    let nearest = line === 0 ? 0 : this.lineEnd(line - 1)
    let distance = Number.POSITIVE_INFINITY
    for (let offset = nearest; offset <= end; offset++) {
      const caret = this.caret(offset)
      const away = Math.abs(caret.left - x)
      if (away >= distance || this.lineAt((caret.top + caret.bottom) / 2) !== line) continue
      nearest = offset
      distance = away
    }
    // The end of a line is also the start of the next, where its caret is seen.
    return Math.abs(this.endOf(nearest) - x) < distance ? nearest + 1 : nearest
  }

  caret(offset: number): TextBox {
    const { left, top, right } = this.element.getBoundingClientRect()
    const character = this.places.rects(offset, offset + 1).at(-1)
    if (!character && offset < this.places.length) return this.caret(offset + 1)
    // The browser knows which way a character runs. Where a line was broken it also tells the end of the line before.
    const caret = this.places.rects(offset, offset).findLast((rect) => !character || rect.top === character.top)
    const rect = caret ?? character ?? new DOMRect(this.paragraph.direction === 'rtl' ? right : left, top, 0, 0)
    return { left: rect.left - left, right: rect.left - left, top: rect.top - top, bottom: rect.bottom - top }
  }

  /** The offset of a place that the browser names, such as an end of its selection; null outside the paragraph. */
  offsetOf(node: Node, nodeOffset: number): number | null {
    return this.places.offsetOf(node, nodeOffset)
  }

  /** The side of a character at which the next one follows. */
  private endOf(offset: number): number {
    const start = this.caret(offset).left
    const box = this.boxes(offset, offset + 1).at(-1)
    if (!box) return start
    return Math.abs(start - box.left) < Math.abs(start - box.right) ? box.right : box.left
  }

  private readLines(): readonly TextLine[] {
    const { style, textScale } = this.paragraph
    const own = fontRoom(style, textScale)
    const rooms = lineRooms(this.paragraph, own, (other) => fontRoom(other, textScale))
    return rooms.every((room) => fitsIn(room, own))
      ? evenLines(this.element, own)
      : unevenLines(this.paragraph, this.markup, own, rooms)
  }

  private lineAt(y: number): number {
    return Math.max(
      0,
      this.lines.findLastIndex((line) => line.top <= y),
    )
  }

  /**
   * The first offset of a line, which the browser doesn't tell. Letters are about equally wide, so a look at one tells
   * nearly how far away the line begins; each look also narrows the search, for text where that leads astray.
   */
  private findStartOf(line: number): number {
    const box = this.element.getBoundingClientRect()
    const perLine = this.places.length / this.lines.length
    let low = 0
    let high = this.places.length
    let guess = perLine * line
    for (let looks = 0; low < high; looks++) {
      const likely = looks < 8 ? this.places.wordStartNear(Math.round(guess)) : (low + high) >> 1
      const at = Math.min(Math.max(likely, low), high - 1)
      const progress = this.progressOf(at, box)
      if (progress.line >= line) high = at
      else low = at + 1
      if (progress.line === line && progress.share === 0 && this.isFirstAtEdge(at, line, box)) low = at
      guess = at + (line - progress.line - progress.share) * perLine
    }
    // The spaces at which a line was broken have no place in either line.
    while (this.places.characterAt(low) === ' ') low++
    return low
  }

  /**
   * Whether what stands at a line's edge is the line's first character. It may also be a mark on that one, or the last of
   * some words that run the other way.
   */
  private isFirstAtEdge(offset: number, line: number, box: DOMRect): boolean {
    const pair = this.places.characterAt(offset - 1) + this.places.characterAt(offset)
    const isPlain = this.paragraph.direction === 'ltr' && plainLetter.test(pair)
    return isPlain || this.progressOf(offset - 1, box).line < line
  }

  /** The line of a character, and the share of the line that comes before it. */
  private progressOf(offset: number, box: DOMRect): { readonly line: number; readonly share: number } {
    // What isn't drawn counts to the character before it.
    for (let at = offset; at >= 0; at--) {
      const rect = this.places.rects(at, at + 1).at(-1)
      if (!rect) continue
      const before = this.paragraph.direction === 'rtl' ? box.right - rect.right : rect.left - box.left
      return {
        line: this.lineAt((rect.top + rect.bottom) / 2 - box.top),
        share: before < 0.5 ? 0 : before / box.width,
      }
    }
    return { line: 0, share: 0 }
  }
}
