import { nodeRects } from './node-rects'
import type { ParagraphMarkup } from './paragraph-markup'
import { isInlineBox, pieceLength, type TextParagraph } from './text-paragraph'

interface Place {
  readonly node: Text | HTMLElement
  /** The part of the paragraph's text that the node draws. */
  readonly start: number
  readonly end: number
}

/** Finds characters of a paragraph's text among the nodes that draw them, and the other way round. */
export class TextPlaces {
  readonly length: number
  private readonly places: readonly Place[]

  constructor(
    private readonly pieces: TextParagraph['pieces'],
    { nodes }: ParagraphMarkup,
  ) {
    let offset = 0
    this.places = pieces.map((piece, index) => {
      const node = nodes[index]!
      offset += pieceLength(piece)
      // What a text doesn't draw of its piece stands at the beginning.
      return { node, start: offset - (node instanceof Text ? node.length : 1), end: offset }
    })
    this.length = offset
  }

  /** The boxes of a range, by the window's coordinates; of an empty range those of a caret. */
  rects(start: number, end: number): readonly DOMRect[] {
    const rects: DOMRect[] = []
    for (const place of this.places) {
      const from = Math.max(start, place.start)
      const to = Math.min(end, place.end)
      if (from > to || (from === to && start < end)) continue
      const { node } = place
      rects.push(
        ...(node instanceof Text ? nodeRects(node, from - place.start, to - place.start) : node.getClientRects()),
      )
    }
    return rects
  }

  characterAt(offset: number): string {
    let start = 0
    for (const piece of this.pieces) {
      const end = start + pieceLength(piece)
      if (offset < end) return isInlineBox(piece) ? '' : (piece.text[offset - start] ?? '')
      start = end
    }
    return ''
  }

  /** The nearest offset at which a word begins; the same one in text without spaces. */
  wordStartNear(offset: number): number {
    for (let distance = 0; distance < 8; distance++) {
      if (/[ \u00ad-]/.test(this.characterAt(offset + distance - 1))) return offset + distance
      if (/[ \u00ad-]/.test(this.characterAt(offset - distance - 1))) return offset - distance
    }
    return offset
  }

  /** The offset in the paragraph of a place that the browser names, such as an end of its selection; null outside. */
  offsetOf(node: Node, nodeOffset: number): number | null {
    const place = this.places.find((candidate) => candidate.node === node || candidate.node.contains(node))
    if (!place) return null
    return place.node instanceof Text ? place.start + nodeOffset : place.start
  }
}
