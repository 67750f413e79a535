/*
 * Draws a card for each group of notifications, with its number and a badge for the unread ones.
 * The page gives it real groups with a way to open them, or sample groups without one while it
 * waits. The order of the cards is that of the list it gets.
 */
import type { NotificationGroup } from '../../common/route-arguments/message-routes'
import { VarnelFormat } from '../../text/format'
import { VarnelNotificationCenterPageText } from '../../text/groups/notifications/notification-center-text'
import { useText } from '../../text/use-text'
import { VarnelBadge } from '../../ui/controls/varnel-badge'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import styles from './summary-cards.module.css'

/**
 * Looked up by group below, so a new group doesn't compile until it has an icon here.
 */
const icons = { reply: 'comment', like: 'heart', subscription: 'library' } as const

interface SummaryCardsProps {
  readonly groups: readonly { readonly group: NotificationGroup; readonly count: number; readonly unread: number }[]
  /**
   * When it is missing, a card can still be pressed but nothing opens.
   */
  readonly onOpen?: (group: NotificationGroup) => void
}

/** How much of each kind there is. */
export function SummaryCards({ groups, onOpen }: SummaryCardsProps) {
  const text = useText(VarnelNotificationCenterPageText)
  // The badge needs at least one unread: a count of 10 with 0 unread shows just the 10. The label
  // names group, count and unread number together, because it replaces what is written on the
  // card. The same icon is drawn twice, large as an ornament and small beside the badge.
  return (
    <div class={styles.cards}>
      {groups.map(({ group, count, unread }) => (
        <VarnelPressable
          key={group}
          class={styles.card}
          onTap={() => onOpen?.(group)}
          aria-label={text.summarySemanticLabel(text.groupName(group), count, unread)}
          data-key={`notification-group-${group}`}
        >
          <span class={styles.ornament}>
            <VarnelIcon name={icons[group]} state="active" size={56} color="currentColor" />
          </span>
          <span class={styles.icon}>
            <VarnelIcon name={icons[group]} state="active" size={20} />
            {unread > 0 && (
              <span class={styles.badge}>
                <VarnelBadge text={VarnelFormat.count(unread)} />
              </span>
            )}
          </span>
          <span class={styles.name}>{text.groupName(group)}</span>
          <span class={styles.count}>
            <b>{VarnelFormat.count(count)}</b> {text.summaryUnitLabel}
          </span>
        </VarnelPressable>
      ))}
    </div>
  )
}
