import { computed, effect, signal } from '@preact/signals'
import { ReaderNotification, readerNotificationApi } from '../../api/notifications/reader-notification-api'
import { AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import { developerLog } from '../../core/developer-log'
import { Latest } from '../../core/latest'
import { isGuest } from '../../core/present-account'
import { find, service } from '../../core/registry'
import { runTogether } from '../../core/run-together'
import { sendAgain } from '../../net/sent'
import { directMessageSession } from '../messages/direct-message-session'
import { unreadCount } from './unread-count'

type Notifications = readonly ReaderNotification[]

/** What the reader is told of: the same for the bells, the notification center and the shelf. Lives as long as the app. */
export class NotificationInbox {
  private readonly api = find(readerNotificationApi)
  private readonly messages = find(directMessageSession)
  private readonly loads = new Latest({ isClosed: false })
  /** Null until the server has said. */
  private readonly answer = signal<Notifications | null>(null)
  /** Read on this device; an answer that was asked for earlier may not know it yet. */
  private readonly readHere = signal<ReadonlySet<string>>(new Set())

  /** What is unread comes first. One that is read now keeps its place until the next answer. */
  readonly items = computed(() => (this.answer.value ?? []).map(this.withReading))
  readonly unread = computed(() => this.items.value.filter(({ read }) => !read))
  /** Nothing to show yet, but soon. */
  readonly isLoading = computed(() => this.answer.value === null && this.failure.value === null)
  /** Why there is nothing to show. What stands stays when asking anew fails. */
  readonly failure = computed(() => (this.answer.value || this.loads.busy.value ? null : this.loads.failure.value))

  constructor() {
    const reset = () => {
      this.loads.drop()
      this.answer.value = null
      this.readHere.value = new Set()
    }
    registerAccountReset({ order: AccountResetOrder.notificationUnreadSession, name: 'notifications', reset })
    effect(() => {
      unreadCount.value = this.unread.value.length + this.messages.unread.value
    })
  }

  /** Asks the server for all of them, once for all pages that want to know at the same time. False when that failed. */
  refresh = runTogether(async (): Promise<boolean> => {
    if (isGuest()) return true
    await this.loads.run(this.api.list().ask, (notifications) => {
      // As the server has it: what is read here may have to become unread again.
      this.answer.value = [...notifications].sort((one, other) =>
        inFeed(this.withReading(one), this.withReading(other)),
      )
    })
    const failure = this.loads.failure.peek()
    if (failure) developerLog('NotificationInbox', '通知收件箱失败：list', failure)
    return failure === null
  })

  /** For the bells, which count messages as well. */
  refreshCounts = async (): Promise<void> => {
    await Promise.all([this.refresh(), this.messages.refreshSummary()])
  }

  /** One after the other. What the server doesn't take as read is unread again. */
  markRead = async (notifications: Notifications): Promise<void> => {
    const marks = notifications.map(({ id }) => this.mark([id], () => this.api.markRead(id)))
    for (const save of marks) await save()
  }

  markAllRead = (): Promise<void> =>
    this.mark(
      this.unread.peek().map(({ id }) => id),
      this.api.markAllRead,
    )()

  /** Shows them as read at once; the server hears of it from the function that is returned. */
  private mark(ids: readonly string[], save: () => Promise<void>): () => Promise<void> {
    const unread = new Set(this.unread.peek().map(({ id }) => id))
    const marked = ids.filter((id) => unread.has(id))
    if (marked.length === 0) return async () => {}
    this.readHere.value = new Set([...this.readHere.peek(), ...marked])
    return async () => {
      const sent = await sendAgain(save)
      if (sent.end === 'done') return
      developerLog('NotificationInbox', `通知收件箱失败：markRead ${marked.join()}`, sent.failure)
      this.readHere.value = new Set([...this.readHere.peek()].filter((id) => !marked.includes(id)))
    }
  }

  private readonly withReading = (notification: ReaderNotification): ReaderNotification =>
    this.readHere.value.has(notification.id) ? ReaderNotification.with(notification, { read: true }) : notification
}

/** What is unread, then the newest, then what has no date. */
const inFeed = (one: ReaderNotification, other: ReaderNotification): number =>
  Number(one.read) - Number(other.read) ||
  (other.createdAt?.getTime() ?? 0) - (one.createdAt?.getTime() ?? 0) ||
  (one.id < other.id ? -1 : 1)

export const notificationInbox = service('NotificationInbox', () => new NotificationInbox())
