import type { ComponentChildren } from 'preact'
import { VarnelCreateCenterPageText } from '../../text/groups/create-center/create-center-text'
import { VarnelSemantics } from '../../text/semantics'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelIcon, type VarnelIconName } from '../../ui/icons/varnel-icon'
import styles from './entry-cards.module.css'

interface EntryProps {
  readonly title: string
  readonly subtitle: string
  readonly onTap: () => void
  readonly 'data-key'?: string
}

interface ActionCardProps extends EntryProps {
  readonly icon: VarnelIconName
  /** What the author most likely came for: one card of a page. */
  readonly isMain?: boolean
  readonly badge?: string
}

/** Leads to something that can be written. */
export function ActionCard({ icon, title, subtitle, isMain = false, badge, onTap, ...rest }: ActionCardProps) {
  const { entrySemanticLabel } = useText(VarnelCreateCenterPageText)
  return (
    <VarnelPressable
      class={isMain ? `${styles.card} ${styles.main}` : styles.card}
      onTap={onTap}
      aria-label={entrySemanticLabel({ title, subtitle })}
      data-key={rest['data-key']}
    >
      <span class={styles.mark}>
        {icon === 'edit' ? <PenNib /> : <VarnelIcon name={icon} state="active" size={88} color="currentColor" />}
      </span>
      <span class={styles.head}>
        <VarnelIcon name={icon} state="active" size={isMain ? 28 : 20} color="currentColor" />
        <span class={styles.title}>{title}</span>
        {badge && <VarnelTag label={badge} {...(isMain ? { scrimOpacity: 0.2 } : { muted: true })} />}
      </span>
      <span class={styles.subtitle}>{subtitle}</span>
    </VarnelPressable>
  )
}

const PenNib = () => (
  <svg viewBox="0 0 60 112" width="60" height="112" class={styles.nib} fill="currentColor" aria-hidden="true">
    <path
      fill-rule="evenodd"
      d="M14 0h32c0 22 10 34 10 52 0 22-16 40-24 60V62a7 7 0 1 0-4 0v50C20 92 4 74 4 52 4 34 14 22 14 0Z"
    />
  </svg>
)

interface PathCardProps extends EntryProps {
  readonly leading: ComponentChildren
  /** Says that the path isn't open yet, and when. */
  readonly lockedLabel?: string
}

/** Leads on with a work that is written already. */
export function PathCard({ leading, title, subtitle, lockedLabel, onTap, ...rest }: PathCardProps) {
  const { entrySemanticLabel } = useText(VarnelCreateCenterPageText)
  const spoken = lockedLabel ? VarnelSemantics.pair(subtitle, lockedLabel) : subtitle
  return (
    <VarnelPressable
      class={lockedLabel ? `${styles.path} ${styles.locked}` : styles.path}
      onTap={onTap}
      aria-label={entrySemanticLabel({ title, subtitle: spoken })}
      data-key={rest['data-key']}
    >
      <span class={styles.leading}>{leading}</span>
      <span class={styles.words}>
        <span class={styles.title}>{title}</span>
        <span class={styles.subtitle}>{subtitle}</span>
      </span>
      {lockedLabel ? (
        <span class={styles.lock}>
          <Lock />
          {lockedLabel}
        </span>
      ) : (
        <VarnelIcon name="chevronRight" size={16} color="var(--text-tertiary)" />
      )}
    </VarnelPressable>
  )
}

const Lock = () => (
  <svg viewBox="0 0 10 12" width="10" height="12" fill="currentColor" aria-hidden="true">
    <rect y="5.4" width="10" height="6.6" rx="2" />
    <path d="M2.2 5.4V3.6a2.8 2.8 0 0 1 5.6 0v1.8" fill="none" stroke="currentColor" stroke-width="1.6" />
  </svg>
)

/** The seal of those who choose books. */
export const Seal = ({ size }: { readonly size: number }) => (
  <span class={styles.seal} style={{ '--size': `${size}px` }} aria-hidden="true">
    甄
  </span>
)
