import type { ComponentChildren, Ref } from 'preact'
import { useId } from 'preact/hooks'
import { cssLength, type Length } from '../theme/length'
import { SheetTitleId } from './sheet-title-id'
import styles from './varnel-bottom-sheet.module.css'

export interface VarnelBottomSheetProps {
  readonly children: ComponentChildren
  /** How high the panel would like to be above the device's lower inset. */
  readonly height: Length
  /** Lets the panel grow with its content, up to this height. */
  readonly maxHeight?: Length
  /** Around the content, as in a style sheet. */
  readonly padding?: string
  /** Keeps the content clear of the device's lower inset. */
  readonly bottomSafeArea?: boolean
  readonly radius?: Length
  readonly color?: string
  readonly showHandle?: boolean
  readonly ref?: Ref<HTMLElement>
}

/** The panel of a sheet. Takes its wanted height, or what its parent has when that is less. */
export function VarnelBottomSheet(props: VarnelBottomSheetProps) {
  const titleId = useId()
  const { bottomSafeArea = true, showHandle = true } = props
  const looks = [styles.panel, bottomSafeArea && styles.clear, props.maxHeight !== undefined && styles.growing]
  const look = {
    '--sheet-height': cssLength(props.height),
    '--sheet-max-height': cssLength(props.maxHeight),
    '--sheet-corner': cssLength(props.radius),
    '--sheet-padding': props.padding,
    '--sheet-color': props.color,
  }
  return (
    <section
      ref={props.ref}
      class={looks.filter(Boolean).join(' ')}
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
