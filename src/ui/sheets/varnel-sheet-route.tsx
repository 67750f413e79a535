import { useEffect, useLayoutEffect, useRef } from 'preact/hooks'
import { navigator } from '../../navigation/navigator'
import type { StackEntry } from '../../navigation/stack-entry'
import { keyboardInset } from '../../platform/screen'
import { useFieldInView } from '../input/use-field-in-view'
import { listenToSheetDrags } from './sheet-drag'
import { slideIn, slideOut } from './sheet-motion'
import { VarnelBottomSheet, type VarnelBottomSheetProps } from './varnel-bottom-sheet'
import styles from './varnel-sheet-route.module.css'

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
    navigator.close(entry)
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
