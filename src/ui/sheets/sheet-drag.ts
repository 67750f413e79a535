import { followFinger } from '../../platform/finger-drag'

/** Pixels a second. */
const flickSpeed = 700
/** In parts of the panel's height. */
const farEnough = 0.3

export interface SheetDrag {
  mayDismiss(): boolean
  /** `speed` is the finger's, in pixels a second. False when the sheet stays. */
  dismiss(speed: number): boolean
}

/** Whether a finger that pulls down moves content between it and the sheet, rather than the sheet. */
function scrollsInside(target: Element, sheet: Element): boolean {
  for (let element: Element | null = target; element && element !== sheet; element = element.parentElement) {
    if (element.scrollTop > 0) return true
  }
  return false
}

/** Lets a finger pull the panel down, away from or back to its place. Returns a function that stops listening. */
export function listenToSheetDrags(panel: HTMLElement, drag: SheetDrag): () => void {
  let grabbedAt = 0
  let offset = 0

  const pull = (pixels: number) => {
    offset = Math.min(Math.max(0, pixels), panel.offsetHeight)
    panel.style.translate = `0 ${offset}px`
  }

  const letGo = () => {
    panel.style.transition = 'translate var(--move-time) var(--standard-ease)'
  }

  return followFinger(panel, {
    takes({ target, across, down }) {
      const isMine = down > Math.abs(across) && drag.mayDismiss() && !scrollsInside(target, panel)
      if (!isMine) return false
      // A panel on its way back is caught where it is.
      grabbedAt = Number.parseFloat(getComputedStyle(panel).translate.split(' ')[1] ?? '0')
      panel.style.transition = 'none'
      return true
    },
    move(_, down) {
      if (drag.mayDismiss()) pull(grabbedAt + down)
    },
    end(_, speed) {
      letGo()
      const isAway = speed > flickSpeed || offset > farEnough * panel.offsetHeight
      if (!(isAway && drag.mayDismiss() && drag.dismiss(speed))) pull(0)
    },
    cancel() {
      letGo()
      pull(0)
    },
  })
}
