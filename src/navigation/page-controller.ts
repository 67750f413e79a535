import { Latest } from '../core/latest'
import { onChange } from '../core/on-change'

/**
 * The state of a page, as signals. What it started ends with it: loads made by `latest`, watchers, and whatever is
 * handed to `onClose`. A page without state has a plain one.
 */
export class PageController {
  private readonly endings: (() => void)[] = []
  private closed = false
  private shown = false

  get isClosed(): boolean {
    return this.closed
  }

  /** Runs once, after the page was first shown. */
  protected onReady(): void {}

  /** The page tells that it is on screen. */
  markShown(): void {
    if (this.shown || this.closed) return
    this.shown = true
    this.onReady()
  }

  /** Asked before the reader leaves by a back gesture, key or button; true when the page handled it itself. */
  handleBack(): boolean {
    return false
  }

  /**
   * Whether the reader has made something here that lives nowhere else. Then they are asked before they leave. Text that
   * `typedText` keeps is none.
   */
  hasChanges(): boolean {
    return false
  }

  /** Loads of one thing of which only the newest counts; `scope` names what it is loaded for, when that can change. */
  protected latest(scope?: () => unknown): Latest {
    return new Latest(this, scope)
  }

  /** Runs `react` whenever `read` gives another value; not for the present one. */
  protected watch<T>(read: () => T, react: (value: T) => void): void {
    this.onClose(onChange(read, react))
  }

  /** Runs `end` when the page closes, the last one first; at once for what was begun after that, such as by late code. */
  onClose(end: () => void): void {
    if (this.closed) end()
    else this.endings.push(end)
  }

  close(): void {
    if (this.closed) return
    this.closed = true
    for (const end of this.endings.splice(0).reverse()) end()
  }
}
