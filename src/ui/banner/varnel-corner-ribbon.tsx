import type { ComponentChildren } from 'preact'
import { wantsDarkText } from '../../core/luminance'
import styles from './varnel-corner-ribbon.module.css'

export const ribbonColors = { ember: '#d97742', gold: '#c28a1e', ink: '#2b2620' }

export interface VarnelCornerRibbonProps {
  label: string
  /** Colours as "#rrggbb". The text's follows from the ribbon's unless given. */
  color?: string
  textColor?: string
  maxWidth?: number
}

export function VarnelCornerRibbon({
  label,
  color = ribbonColors.ember,
  textColor,
  maxWidth,
}: VarnelCornerRibbonProps) {
  return (
    <span
      class={styles.ribbon}
      style={{
        '--ribbon': color,
        color: textColor ?? (wantsDarkText(color) ? '#1a1714' : '#fbf7f0'),
        maxWidth: maxWidth && `${maxWidth}px`,
      }}
    >
      <span class={styles.shape} aria-hidden="true">
        <span class={styles.shadow}>
          <span class={styles.band} />
        </span>
      </span>
      <span class={styles.label}>{label}</span>
    </span>
  )
}

/** Hangs a ribbon over the top end corner of the card that it stands in. */
export const RibbonCorner = ({ children }: { children: ComponentChildren }) => (
  <div class={styles.corner}>{children}</div>
)
