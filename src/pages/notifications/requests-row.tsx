/*
 * Draws the single row that stands for all message requests together, with their number and a way
 * to them. It holds no state: the numbers come from the feed item and the tap goes to its owner.
 */
import { DirectMessageText } from '../../text/groups/messages/direct-message-text'
import { VarnelSemantics } from '../../text/semantics'
import { useText } from '../../text/use-text'
import { VarnelBadge } from '../../ui/controls/varnel-badge'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import styles from './requests-row.module.css'

/**
 * The feed item is spread into these props, so its `newest` comes along too; it serves to place
 * the row in the feed and isn't used here.
 */
interface RequestsRowProps {
  readonly count: number
  readonly hasUnread: boolean
  readonly onTap: () => void
}

/** Stands among the conversations, for all that strangers have begun. */
export function RequestsRow({ count, hasUnread, onTap }: RequestsRowProps) {
  const text = useText(DirectMessageText)
  const [title, pending] = [text.requestsTitle, text.requestsPending(count)]
  // Unread requests are told three times: by the class, by the badge, and in words in the label.
  return (
    <VarnelPressable
      class={hasUnread ? `${styles.row} ${styles.unread}` : styles.row}
      pressedScale={0.99}
      onTap={onTap}
      aria-label={VarnelSemantics.list([title, pending, hasUnread && text.requestsHasUnread])}
      data-key="dm-requests"
    >
      <span class={styles.icon}>
        <VarnelIcon name="comment" state="active" size={24} />
      </span>
      <span class={styles.words}>
        <span class={styles.title}>{title}</span>
        <span class={styles.pending}>{pending}</span>
      </span>
      {hasUnread && <VarnelBadge />}
      <VarnelIcon name="chevronRight" size={16} color="var(--text-secondary)" />
    </VarnelPressable>
  )
}
