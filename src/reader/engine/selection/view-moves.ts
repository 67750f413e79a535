import { type ReadonlySignal, signal } from '@preact/signals'

const restTime = 150

/** Follows how text moves on the screen below a layer that must stay beside it. */
export class ViewMoves {
  readonly #count = signal(0)
  readonly #isMoving = signal(false)

  /** Another number whenever the text may stand elsewhere. */
  get count(): ReadonlySignal<number> {
    return this.#count
  }

  /** While it scrolls or the window changes. */
  get isMoving(): ReadonlySignal<boolean> {
    return this.#isMoving
  }

  follow(page: Element, layer: Element): () => void {
    const listeners = new AbortController()
    const { signal } = listeners
    let rest = 0
    const move = (event: Event) => {
      if (event.target instanceof Node && layer.contains(event.target)) return
      this.#count.value++
      this.#isMoving.value = true
      clearTimeout(rest)
      rest = window.setTimeout(() => {
        this.#isMoving.value = false
      }, restTime)
    }
    document.addEventListener('scroll', move, { capture: true, passive: true, signal })
    window.addEventListener('resize', move, { signal })
    const changes = new MutationObserver(() => this.#count.value++)
    changes.observe(page, { childList: true, subtree: true })
    return () => {
      listeners.abort()
      changes.disconnect()
      clearTimeout(rest)
    }
  }
}
