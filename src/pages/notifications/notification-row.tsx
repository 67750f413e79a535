/*
 * Draws one notification as a row that can be tapped, and provides a sample of one for rows that
 * stand in while loading. The row picks its picture, its lines and its spoken label from the state
 * of the notification: unread, rejected, or with an actor's avatar. It keeps no state and leaves
 * the tap to whoever shows it.
 */
import { ReaderNotification } from '../../api/notifications/reader-notification-api'
import { VarnelFormat } from '../../text/format'
import { VarnelNotificationCenterPageText } from '../../text/groups/notifications/notification-center-text'
import { VarnelSemantics } from '../../text/semantics'
import { useText } from '../../text/use-text'
import { VarnelBadge } from '../../ui/controls/varnel-badge'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelAvatar } from '../../ui/covers/varnel-avatar'
import { VarnelBookCover } from '../../ui/covers/varnel-book-cover'
import { VarnelIcon, type VarnelIconName } from '../../ui/icons/varnel-icon'
import styles from './notification-row.module.css'

const icons = {
  update: 'bookmark',
  booklist: 'library',
  annotation: 'note',
  comment: 'comment',
  like: 'heart',
  follow: 'user',
  system: 'bell',
} as const

/**
 * Already read, so that waiting rows don't look unread. It has a work title, which gives the row a
 * second line below its title.
 */
export const sampleNotification = ReaderNotification({
  type: 'comment',
  title: 'Somebody replied to you',
  work_title: 'A work on the shelf',
  time: '1 hour ago',
  read: true,
})

interface NotificationRowProps {
  /**
   * Without `onTap`, as in the waiting rows, the row leads nowhere.
   */
  readonly notification: ReaderNotification
  readonly onTap?: () => void
}

/** Something that the reader is told of. */
export function NotificationRow({ notification, onTap }: NotificationRowProps) {
  const text = useText(VarnelNotificationCenterPageText)
  const { id, type, title, body, workTitle, chapterTitle, createdAt, time, read, rejected } = notification
  // A rejection outweighs the type, and a notification without a type gets the bell. The icon is
  // drawn just when there is no avatar of an actor.
  const icon: VarnelIconName = rejected ? 'comment' : type ? icons[type] : 'bell'
  // An empty list makes room for the body, so a rejection shows its reason instead of the work it
  // concerns. Otherwise the body appears just when both titles are null: a chapter title alone
  // gives one line and no body.
  const places = rejected ? [] : [workTitle, chapterTitle].filter((it) => it !== null)
  const label = VarnelSemantics.list([title, workTitle, chapterTitle])
  // The label says in words that the row is unread, which is otherwise told by its looks. The time
  // is counted from `createdAt`; without that, the text in `time` is shown as it came.
  return (
    <VarnelPressable
      class={read ? styles.row : `${styles.row} ${styles.unread}`}
      pressedScale={0.99}
      onTap={onTap}
      aria-label={read ? label : VarnelSemantics.pair(text.unreadSemanticLabel, label)}
      data-key={`notice-${id}`}
    >
      <span class={styles.dot}>
        <VarnelBadge />
      </span>
      {notification.actorAvatarUrl ? (
        <VarnelAvatar name="" imageUrl={notification.actorAvatarUrl} size={36} />
      ) : (
        <span class={styles.icon}>
          <VarnelIcon name={icon} state="active" size={20} />
        </span>
      )}
      <span class={styles.words}>
        <span class={styles.line}>
          <span class={styles.title}>{title}</span>
          <span class={styles.time}>{createdAt ? VarnelFormat.relativeTime(createdAt) : time}</span>
        </span>
        {places.map((place, index) => (
          <span key={index} class={styles.place} dir="auto">
            {place}
          </span>
        ))}
        {places.length === 0 && notification.hasBody && (
          <span class={rejected ? `${styles.body} ${styles.reason}` : styles.body} dir="auto">
            {body}
          </span>
        )}
      </span>
      {notification.targetCoverUrl && <VarnelBookCover imageUrl={notification.targetCoverUrl} height={44} />}
    </VarnelPressable>
  )
}
