import type { DrawnText } from '../layout/text-audience'
import { lineBoxes } from '../page/line-boxes'
import { readerMarkPath } from '../page/mark-path'
import type { SelectedPiece } from './selected-piece'
import styles from './selection-paint.module.css'

interface Painted {
  readonly start: number
  readonly end: number
  readonly drawing: SVGSVGElement
}

/** Colours selected words from behind, where the browser doesn't. Texts whose part stays the same are left alone. */
export class SelectionPaint {
  private readonly painted = new Map<DrawnText, Painted>()

  show(pieces: readonly SelectedPiece[]) {
    const changed = pieces.filter(({ laidOut, start, end }) => {
      const painted = this.painted.get(laidOut)
      return painted?.start !== start || painted.end !== end
    })
    const selected = new Set(pieces.map(({ laidOut }) => laidOut))
    // All is read before anything is changed, or the browser would lay the page out once for each text.
    const paths = changed.map(({ laidOut, start, end }) => readerMarkPath('fill', lineBoxes(laidOut, start, end), 0))
    for (const [text, { drawing }] of this.painted) {
      if (selected.has(text)) continue
      drawing.remove()
      this.painted.delete(text)
    }
    for (const [index, { laidOut, start, end }] of changed.entries()) {
      const drawing = this.painted.get(laidOut)?.drawing ?? drawingBehind(laidOut)
      drawing.firstElementChild!.setAttribute('d', paths[index]!)
      this.painted.set(laidOut, { start, end, drawing })
    }
  }
}

function drawingBehind({ element }: DrawnText): SVGSVGElement {
  const drawing = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
  drawing.setAttribute('class', styles.drawing!)
  drawing.ariaHidden = 'true'
  drawing.append(document.createElementNS('http://www.w3.org/2000/svg', 'path'))
  element.parentElement!.classList.add(styles.ground!)
  element.parentElement!.prepend(drawing)
  return drawing
}
