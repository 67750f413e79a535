import { type ReadonlySignal, signal } from '@preact/signals'

const restTime = 150

/** Follows how text moves on the screen below a layer that must stay beside it. */
export class ViewMoves {
  private readonly countSignal = signal(0)
  private readonly movingSignal = signal(false)
  /** The timer that ends a movement. It goes on when another page is followed, or `isMoving` would stay true. */
  private rest = 0

  /** Another number whenever the text may stand elsewhere. */
  get count(): ReadonlySignal<number> {
    return this.countSignal
  }

  /** While it scrolls or the window changes. */
  get isMoving(): ReadonlySignal<boolean> {
    return this.movingSignal
  }

  follow(page: Element): () => void {
    const listeners = new AbortController()
    const { signal } = listeners
    const move = ({ target }: Event) => {
      // What scrolls beside the page or below it must not take a menu from under the finger.
      if (target instanceof Node && !target.contains(page) && !page.contains(target)) return
      this.countSignal.value++
      this.movingSignal.value = true
      clearTimeout(this.rest)
      this.rest = window.setTimeout(() => {
        this.movingSignal.value = false
      }, restTime)
    }
    document.addEventListener('scroll', move, { capture: true, passive: true, signal })
    window.addEventListener('resize', move, { signal })
    const changes = new MutationObserver(() => this.countSignal.value++)
    changes.observe(page, { childList: true, subtree: true })
    return () => {
      listeners.abort()
      changes.disconnect()
    }
  }
}
