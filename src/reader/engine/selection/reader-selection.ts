import { type ReadonlySignal, signal } from '@preact/signals'
import type { SelectedPiece } from './selected-piece'

export interface Selected {
  readonly pieces: readonly SelectedPiece[]
  /** Made with a mouse or keys, and drawn by the browser itself. */
  readonly isNative: boolean
  /** The point that a finger holds at the moment. What can be done with the words is offered once it lets go. */
  readonly held: { readonly x: number; readonly y: number } | null
}

/** What is selected on the pages of a reader. Belongs to whoever shows them. */
export class ReaderSelection {
  private readonly selectedSignal = signal<Selected | null>(null)

  get selected(): ReadonlySignal<Selected | null> {
    return this.selectedSignal
  }

  select(selected: Selected) {
    this.selectedSignal.value = selected.pieces.length > 0 ? selected : null
  }

  /**
   * Returns whether there was something to clear. Asked first by whatever a selection gives way to: another page, a
   * press of back.
   */
  clearIfAny(): boolean {
    const selected = this.selectedSignal.peek()
    this.selectedSignal.value = null
    if (selected?.isNative) getSelection()?.removeAllRanges()
    return selected !== null
  }
}
