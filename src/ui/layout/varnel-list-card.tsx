import type { ComponentChildren } from 'preact'
import { VarnelPressable } from '../controls/varnel-pressable'
import styles from './varnel-list-card.module.css'

export interface VarnelListCardProps {
  readonly semanticLabel: string
  readonly onTap?: () => void
  readonly children: ComponentChildren
  readonly 'data-key'?: string
}

/** A card in a list that is one thing to tap. */
export const VarnelListCard = ({ semanticLabel, onTap, children, ...rest }: VarnelListCardProps) => (
  <VarnelPressable class={styles.card} onTap={onTap} aria-label={semanticLabel} data-key={rest['data-key']}>
    {children}
  </VarnelPressable>
)
