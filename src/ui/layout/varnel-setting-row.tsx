import type { ComponentChildren } from 'preact'
import { useId } from 'preact/hooks'
import { VarnelSemantics } from '../../text/semantics'
import { pressable } from '../controls/press-feedback'
import { VarnelIcon } from '../icons/varnel-icon'
import styles from './varnel-setting-row.module.css'

export interface VarnelSettingRowProps {
  readonly title: string
  readonly subtitle?: string
  /** What is set now. */
  readonly value?: string
  /** A control at the end of the row. */
  readonly trailing?: ComponentChildren
  readonly onTap?: () => void
  readonly enabled?: boolean
  /** 72 suits rows with a subtitle. */
  readonly minHeight?: number
  readonly titleMaxLines?: number
  /** Null for as many as it takes. */
  readonly subtitleMaxLines?: number | null
  readonly valueMaxLines?: number
  /** `danger` for what cannot be taken back. */
  readonly tone?: 'normal' | 'danger'
  readonly 'data-key'?: string
}

/** One setting. Stands alone as a card, or in a `VarnelSettingGroup`. */
export function VarnelSettingRow(props: VarnelSettingRowProps) {
  const { title, subtitle, value, trailing, onTap, enabled = true, minHeight = 56, tone = 'normal' } = props
  const { titleMaxLines = 3, subtitleMaxLines = 2, valueMaxLines = 1 } = props
  const looks = [styles.row, tone === 'danger' && styles.danger, !enabled && styles.disabled]
  const isButton = enabled && onTap !== undefined
  const valueId = useId()
  return (
    <div
      class={looks.filter(Boolean).join(' ')}
      style={{ 'min-height': `${minHeight}px` }}
      aria-disabled={enabled ? undefined : true}
      data-key={props['data-key']}
    >
      {/* The button says all of it to screen readers, so that the row is one control. */}
      <div class={styles.texts} aria-hidden={isButton}>
        <div class={styles.lines}>
          <p class={styles.title} style={{ '--lines': titleMaxLines }}>
            {title}
          </p>
          {subtitle && (
            <p class={styles.subtitle} style={{ '--lines': subtitleMaxLines ?? 'none' }}>
              {subtitle}
            </p>
          )}
        </div>
        {value && (
          <p
            id={valueId}
            class={`${styles.value} ${valueMaxLines === 1 ? styles.line : styles.paragraph}`}
            style={{ '--lines': valueMaxLines }}
          >
            {value}
          </p>
        )}
      </div>
      {isButton && (
        <button
          type="button"
          class={styles.target}
          onClick={() => onTap()}
          aria-label={subtitle ? VarnelSemantics.pair(title, subtitle) : title}
          aria-describedby={value && valueId}
          {...pressable}
        />
      )}
      {trailing && <div class={styles.trailing}>{trailing}</div>}
      {isButton && !trailing && (
        <span class={styles.chevron}>
          <VarnelIcon name="chevronRight" size={16} color="var(--text-tertiary)" />
        </span>
      )}
    </div>
  )
}
