/*
 * Decides which notifications a filter lets through, and weaves messages into a list of
 * notifications by time. The merge walks through the notifications once and puts before each the
 * messages that `goesBefore` it. It compares neighbours and sorts nothing, so both lists should
 * come newest first.
 */
import type { DirectMessageConversation } from '../../api/messages/direct-message'
import type { ReaderNotification, ReaderNotificationType } from '../../api/notifications/reader-notification-api'
import type { NotificationFilter } from '../../common/route-arguments/message-routes'

interface Notice {
  readonly notification: ReaderNotification
}
interface Conversation {
  readonly conversation: DirectMessageConversation
}
/** Leads to what strangers have written. */
interface Requests {
  readonly requests: { readonly count: number; readonly hasUnread: boolean; readonly newest: Date | null }
}

export type MessageItem = Conversation | Requests
export type FeedItem = Notice | MessageItem

/**
 * Null admits everything, even a notification without a type; an empty list admits none. `update`
 * also takes in `booklist`.
 */
const admitted: Readonly<Record<NotificationFilter, readonly ReaderNotificationType[] | null>> = {
  all: null,
  update: ['update', 'booklist'],
  interaction: ['comment', 'like', 'follow', 'annotation'],
  system: ['system'],
  directMessage: [],
}

export const isAdmitted = (filter: NotificationFilter, { type }: ReaderNotification): boolean => {
  const types = admitted[filter]
  return types === null || (type !== null && types.includes(type))
}

const timeOf = (item: MessageItem): number | null =>
  ('requests' in item ? item.requests.newest : item.conversation.time)?.getTime() ?? null

/** By time, while notifications and messages each keep their own order. */
export function mergeFeed(
  notifications: readonly ReaderNotification[],
  messages: readonly MessageItem[],
): readonly FeedItem[] {
  const feed: FeedItem[] = []
  // A copy, because `shift` below empties it. Messages at 10 and 7 with notifications at 10 and 5
  // give message 10, notification 10, message 7, notification 5.
  const left = [...messages]
  for (const notification of notifications) {
    while (left[0] && goesBefore(left[0], notification.createdAt)) feed.push(left.shift()!)
    feed.push({ notification })
  }
  return [...feed, ...left]
}

/**
 * On equal times the message goes first. Requests without a time go ahead at once, while a
 * conversation without one waits for the end and holds back the messages behind it.
 */
function goesBefore(item: MessageItem, noticeTime: Date | null): boolean {
  const time = timeOf(item)
  if (time === null) return 'requests' in item
  return noticeTime === null || time >= noticeTime.getTime()
}
