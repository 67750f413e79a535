import { useEffect, useLayoutEffect, useRef } from 'preact/hooks'
import { navigator } from '../../navigation/navigator'
import type { StackEntry } from '../../navigation/stack-entry'
import { reducedMotion } from '../../platform/motion-preference'
import { keyboardInset } from '../../platform/screen'
import { useFieldInView } from '../input/use-field-in-view'
import { listenToSheetDrags } from './sheet-drag'
import { VarnelBottomSheet, type VarnelBottomSheetProps } from './varnel-bottom-sheet'
import styles from './varnel-sheet-route.module.css'

const arriving = 'cubic-bezier(0.05, 0.7, 0.1, 1)'
const exitTime = 200

/** A sheet's slide is its `transform`. How far a finger has pulled it lies apart from that, in `translate`. */
interface SheetMotion {
  readonly panel: HTMLElement
  readonly barrier: HTMLElement
}

const time = (duration: number) => (reducedMotion.peek() ? 0 : duration)

async function slideIn({ panel, barrier }: SheetMotion, enterTime: number): Promise<void> {
  const duration = time(enterTime)
  barrier.animate({ opacity: [0, 1] }, duration)
  const slide = panel.animate({ transform: ['translateY(100%)', 'none'] }, { duration, easing: arriving })
  // What comes soon (`useSoon`) is there first: nobody sees a sheet come in empty.
  slide.pause()
  setTimeout(() => slide.play())
  await slide.finished
}

/** Starts from where the sheet is, which may still be on its way in, and as fast as a finger has thrown it. */
async function slideOut({ panel, barrier }: SheetMotion, speed = 0): Promise<void> {
  const thrownTime = speed > 0 ? (1000 * panel.offsetHeight) / speed : Infinity
  const duration = Math.min(exitTime, thrownTime)
  const slope = duration / thrownTime
  const departing = `cubic-bezier(0.3, ${0.3 * slope}, 0.8, ${Math.max(0.15, 0.8 * slope)})`
  const timing: KeyframeAnimationOptions = { duration: time(duration), fill: 'forwards' }
  barrier.animate({ opacity: [getComputedStyle(barrier).opacity, 0] }, timing)
  const slide = { transform: [getComputedStyle(panel).transform, 'translateY(100%)'] }
  await panel.animate(slide, { ...timing, easing: departing }).finished
}

export interface VarnelSheetRouteProps extends VarnelBottomSheetProps {
  readonly entry: StackEntry
  /** False forbids the reader to close the sheet by drag, barrier or back. */
  readonly canDismiss: () => boolean
  /** In milliseconds. */
  readonly enterTime: number
}

/** A sheet as an entry of the navigation: dims what lies below, slides in and out, and can be pulled away. */
export function VarnelSheetRoute({ entry, canDismiss, enterTime, ...panelProps }: VarnelSheetRouteProps) {
  const panel = useFieldInView<HTMLElement>()
  const barrier = useRef<HTMLButtonElement>(null)
  const parts = () => ({ panel: panel.current!, barrier: barrier.current! })
  const mayDismiss = () => navigator.isOnTop(entry) && canDismiss()
  const throwSpeed = useRef(0)
  const dismiss = (speed = 0) => {
    throwSpeed.current = speed
    return navigator.leave(entry)
  }

  useLayoutEffect(() => {
    void slideIn(parts(), enterTime).then(() => navigator.settle(entry))
  }, [])

  const isLeaving = entry.phase.value === 'leaving'
  useLayoutEffect(() => {
    if (isLeaving) void slideOut(parts(), throwSpeed.current).then(() => navigator.unmount(entry))
  }, [isLeaving])

  useEffect(() => {
    if (!panel.current!.contains(document.activeElement)) panel.current!.focus({ preventScroll: true })
    entry.controller?.markShown()
    return listenToSheetDrags(panel.current!, { mayDismiss, dismiss })
  }, [])

  return (
    <div class={styles.route} style={{ '--keyboard': `${keyboardInset.value}px` }}>
      <button
        ref={barrier}
        type="button"
        class={styles.barrier}
        tabIndex={-1}
        aria-hidden="true"
        // The second half of a double tap was meant for what opened the sheet.
        onClick={(event) => event.detail < 2 && mayDismiss() && dismiss()}
      />
      <VarnelBottomSheet {...panelProps} ref={panel} />
    </div>
  )
}
