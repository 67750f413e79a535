/*
 * Draws the title row and gives the title the id from `SheetTitleId`, by which the sheet around it
 * is named to screen readers; with no provider above, the heading has no id.
 */
import { useContext } from 'preact/hooks'
import { SheetTitleId } from './sheet-title-id'
import styles from './varnel-sheet-header.module.css'

export interface VarnelSheetHeaderProps {
  readonly title: string
  readonly trailing?: string
  readonly compact?: boolean
}

/** The title row at the top of a sheet. */
export function VarnelSheetHeader({ title, trailing, compact = false }: VarnelSheetHeaderProps) {
  return (
    <header class={compact ? `${styles.header} ${styles.compact}` : styles.header}>
      <h2 id={useContext(SheetTitleId)} class={styles.title}>
        {title}
      </h2>
      {trailing && <span class={styles.trailing}>{trailing}</span>}
    </header>
  )
}
