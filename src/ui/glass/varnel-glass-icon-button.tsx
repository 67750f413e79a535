import { VarnelFormat } from '../../text/format'
import { VarnelUnreadText } from '../../text/groups/components/unread-text'
import { useText } from '../../text/use-text'
import { VarnelBadge } from '../controls/varnel-badge'
import { VarnelPressable } from '../controls/varnel-pressable'
import { VarnelIcon, type VarnelIconName } from '../icons/varnel-icon'
import styles from './varnel-glass-icon-button.module.css'
import { VarnelGlassSurface } from './varnel-glass-surface'

export interface VarnelGlassIconButtonProps {
  readonly label: string
  readonly icon: VarnelIconName
  readonly onTap: () => void
  /** How much is unread; shown from one on. */
  readonly count?: number
}

export function VarnelGlassIconButton({ label, icon, onTap, count = 0 }: VarnelGlassIconButtonProps) {
  const { unreadSemanticLabel } = useText(VarnelUnreadText)
  const isUnread = count > 0
  return (
    <div class={styles.place}>
      <VarnelGlassSurface>
        <VarnelPressable
          class={styles.button}
          onTap={onTap}
          aria-label={isUnread ? unreadSemanticLabel({ count }) : label}
        >
          <VarnelIcon name={icon} state="active" size={24} color="currentColor" />
        </VarnelPressable>
      </VarnelGlassSurface>
      {isUnread && (
        <span class={styles.badge} aria-hidden="true">
          <VarnelBadge text={VarnelFormat.count(count)} />
        </span>
      )}
    </div>
  )
}
