import type { ComponentChildren } from 'preact'
import { VarnelPressable } from '../controls/varnel-pressable'
import styles from './varnel-list-row.module.css'

export interface VarnelListRowProps {
  /** A cover or a portrait, 56 wide. */
  readonly leading: ComponentChildren
  readonly title: string
  readonly subtitle?: string
  /** A `VarnelLanguageChip` before the subtitle. */
  readonly languageChip?: ComponentChildren
  readonly caption?: string
  /** Before everything else, for example a rank. */
  readonly prefix?: ComponentChildren
  readonly semanticLabel?: string
  readonly onTap?: () => void
  readonly 'data-key'?: string
}

/** A work, a person or a list in a list. */
export function VarnelListRow(props: VarnelListRowProps) {
  const { leading, title, subtitle, languageChip, caption, prefix, onTap } = props
  const spoken = props.semanticLabel ?? [title, subtitle, caption].filter(Boolean).join(' ')
  return (
    <VarnelPressable class={styles.row} onTap={onTap} aria-label={spoken} data-key={props['data-key']}>
      {prefix}
      <span class={styles.leading}>{leading}</span>
      <span class={styles.lines}>
        <span class={styles.title}>{title}</span>
        {(subtitle || languageChip) && (
          <span class={styles.facts}>
            {languageChip}
            {subtitle && <span class={styles.subtitle}>{subtitle}</span>}
          </span>
        )}
        {caption && <span class={styles.caption}>{caption}</span>}
      </span>
    </VarnelPressable>
  )
}
