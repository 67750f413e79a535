import type { ComponentChildren, Ref } from 'preact'
import { useId } from 'preact/hooks'
import { cssLength, type Length } from '../theme/length'
import { SheetTitleId } from './sheet-title-id'
import styles from './varnel-bottom-sheet.module.css'

export interface VarnelBottomSheetProps {
  readonly children: ComponentChildren
  /** Above the device's lower inset. Left out, the panel is as high as its content. */
  readonly height?: Length
  /** Around the content, as in a style sheet. */
  readonly padding?: string
  /** Keeps the content clear of the device's lower inset. */
  readonly bottomSafeArea?: boolean
  readonly radius?: Length
  readonly color?: string
  readonly showHandle?: boolean
  readonly ref?: Ref<HTMLElement>
}

/** The panel of a sheet, never higher than its parent. */
export function VarnelBottomSheet(props: VarnelBottomSheetProps) {
  const titleId = useId()
  const { height, bottomSafeArea = true, showHandle = true } = props
  const looks = [styles.panel, bottomSafeArea && styles.clear, height === undefined && styles.hugging]
  const look = {
    '--sheet-height': cssLength(height),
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
