import { useMemo } from 'preact/hooks'
import { pushBack } from '../../platform/haptics'

const holdTime = 500
/** When a busy page comes to it later than this, the finger may have left meanwhile without having been heard. */
const lateness = 50
/** How far a resting finger may stray, in pixels. */
const slop = 10

/**
 * Attributes for an element that can be held down. The hold takes the place of the tap; a right click and the keyboard's
 * menu key count as one.
 */
export function useLongPress(onLongPress: (() => void) | undefined) {
  const press = useMemo(() => new Press(), [])
  press.act = onLongPress
  return onLongPress ? press.attributes : {}
}

class Press {
  act: (() => void) | undefined
  private timer = 0
  private origin = { x: 0, y: 0 }
  private isDone = false

  private wait() {
    const end = performance.now() + holdTime
    const hold = () => {
      if (performance.now() < end + lateness) this.hold()
      else this.timer = window.setTimeout(this.hold, 2 * lateness)
    }
    this.timer = window.setTimeout(hold, holdTime)
  }

  private readonly hold = () => {
    clearTimeout(this.timer)
    if (this.isDone) return
    this.isDone = true
    pushBack()
    this.act?.()
    dropNextClick()
  }

  private readonly cancel = () => clearTimeout(this.timer)

  readonly attributes = {
    onPointerDown: ({ clientX: x, clientY: y, button, isPrimary }: PointerEvent) => {
      // A second finger makes it a pinch.
      if (!isPrimary) return this.cancel()
      this.isDone = false
      this.origin = { x, y }
      if (button === 0) this.wait()
    },
    onPointerMove: ({ clientX, clientY }: PointerEvent) => {
      if (Math.hypot(clientX - this.origin.x, clientY - this.origin.y) > slop) this.cancel()
    },
    onPointerUp: this.cancel,
    onPointerCancel: this.cancel,
    onContextMenu: (event: Event) => {
      event.preventDefault()
      this.hold()
    },
  }
}

/** The same finger, let go, may be taken for a tap on what the hold has opened. */
function dropNextClick() {
  const drop = (event: MouseEvent) => {
    if (event.detail === 0) return
    event.preventDefault()
    event.stopPropagation()
  }
  const once = { capture: true, once: true }
  addEventListener('click', drop, once)
  addEventListener('pointerdown', () => removeEventListener('click', drop, true), once)
}
