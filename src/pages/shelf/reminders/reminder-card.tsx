import type { ReaderNotification } from '../../../api/notifications/reader-notification-api'
import { VarnelFormat } from '../../../text/format'
import { VarnelShelfPageText } from '../../../text/groups/shelf/shelf-text'
import { VarnelSemantics } from '../../../text/semantics'
import { useText } from '../../../text/use-text'
import { VarnelBadge } from '../../../ui/controls/varnel-badge'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { VarnelContainer } from '../../../ui/layout/varnel-container'
import styles from './reminder-card.module.css'

interface ReminderCardProps {
  readonly reminders: readonly ReaderNotification[]
  readonly onOpen: (reminder: ReaderNotification) => void
  readonly onClear: () => void
  readonly onViewAll?: () => void
}

const mostShown = 4

/** What is new and not yet seen; nothing when there is none. */
export function ReminderCard({ reminders, onOpen, onClear, onViewAll }: ReminderCardProps) {
  const text = useText(VarnelShelfPageText)
  const shown = reminders.slice(0, mostShown)
  if (shown.length === 0) return null
  return (
    <VarnelContainer padding="8px 16px 4px" data-key="shelf-reminders">
      <header class={styles.header}>
        <h2 class={styles.title}>
          <VarnelIcon name="bell" state="active" size={16} color="var(--accent)" />
          {text.remindersTitle}
          <VarnelBadge text={VarnelFormat.count(shown.length)} />
        </h2>
        <span class={styles.actions}>
          {onViewAll && (
            <VarnelButton
              label={text.remindersViewAll}
              variant="plainQuiet"
              size="small"
              trailingIcon="chevronRight"
              onPressed={onViewAll}
              data-key="shelf-reminders-view-all"
            />
          )}
          <VarnelButton
            label={text.remindersClear}
            variant="plainQuiet"
            size="small"
            onPressed={onClear}
            data-key="shelf-reminders-clear"
          />
        </span>
      </header>
      {shown.map((reminder) => (
        <ReminderRow key={reminder.id} reminder={reminder} onTap={() => onOpen(reminder)} />
      ))}
    </VarnelContainer>
  )
}

interface ReminderRowProps {
  readonly reminder: ReaderNotification
  readonly onTap: () => void
}

const ReminderRow = ({ reminder: { id, title, body, createdAt }, onTap }: ReminderRowProps) => (
  <VarnelPressable
    class={styles.row}
    pressedScale={0.99}
    onTap={onTap}
    aria-label={body ? VarnelSemantics.pair(title, body) : title}
    data-key={`shelf-reminder-${id}`}
  >
    <VarnelBadge />
    <span class={styles.words}>
      <span class={styles.name}>{title}</span>
      {body && <span class={styles.body}>{body}</span>}
    </span>
    {createdAt && <span class={styles.time}>{VarnelFormat.relativeTime(createdAt)}</span>}
  </VarnelPressable>
)
