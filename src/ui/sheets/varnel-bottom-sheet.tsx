import type { ComponentChildren, Ref } from 'preact'
import { useId } from 'preact/hooks'
import { SheetTitleId } from './sheet-title-id'
import styles from './varnel-bottom-sheet.module.css'

/** Pixels, or any length of a style sheet. */
export type SheetLength = number | string

export interface VarnelBottomSheetProps {
  readonly children: ComponentChildren
  /** How high the panel would like to be above the device's lower inset. */
  readonly height: SheetLength
  /** Around the content, as in a style sheet. */
  readonly padding?: string
  /** Keeps the content clear of the device's lower inset. */
  readonly bottomSafeArea?: boolean
  readonly radius?: SheetLength
  readonly color?: string
  readonly showHandle?: boolean
  readonly ref?: Ref<HTMLElement>
}

const length = (value: SheetLength | undefined) => (typeof value === 'number' ? `${value}px` : value)

/** The panel of a sheet. Takes its wanted height, or what its parent has when that is less. */
export function VarnelBottomSheet(props: VarnelBottomSheetProps) {
  const titleId = useId()
  const { bottomSafeArea = true, showHandle = true } = props
  const look = {
    '--height': length(props.height),
    '--radius': length(props.radius),
    '--padding': props.padding,
    '--color': props.color,
  }
  return (
    <section
      ref={props.ref}
      class={bottomSafeArea ? `${styles.panel} ${styles.clear}` : styles.panel}
      style={look}
      role="dialog"
      aria-modal="true"
      aria-labelledby={titleId}
      tabIndex={-1}
    >
      <div class={styles.content}>
        <SheetTitleId.Provider value={titleId}>{props.children}</SheetTitleId.Provider>
      </div>
      {showHandle && <span class={styles.handle} />}
    </section>
  )
}
