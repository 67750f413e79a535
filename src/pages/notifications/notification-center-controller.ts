import { computed, signal } from '@preact/signals'
import { directMessageSession } from '../../common/messages/direct-message-session'
import {
  type NotificationFilter,
  type NotificationGroup,
  notificationFilters,
  notificationGroups,
} from '../../common/route-arguments/message-routes'
import { startPoller } from '../../core/poller'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { httpUtil } from '../../net/http-util'
import { isAdmitted, type MessageItem, mergeFeed } from './notification-feed'
import { NotificationsController, typeOfGroup } from './notifications-controller'

const newsInterval = 30_000
/** How long the feed waits for its messages, which would push everything down, in milliseconds. */
const patience = 1000

/** What happened to the reader, and who wrote to them. */
export class NotificationCenterController extends NotificationsController {
  readonly messages = find(directMessageSession)
  private readonly chosen = signal<NotificationFilter>('all')
  private readonly isPatient = signal(true)

  readonly filters = computed(() =>
    notificationFilters.filter((it) => it !== 'directMessage' || this.messages.isAvailable.value),
  )
  readonly filter = computed(() => (this.filters.value.includes(this.chosen.value) ? this.chosen.value : 'all'))

  readonly groups = computed(() =>
    notificationGroups.map((group) => {
      const ofGroup = this.inbox.items.value.filter(({ type }) => type === typeOfGroup[group])
      return { group, count: ofGroup.length, unread: ofGroup.filter(({ read }) => !read).length }
    }),
  )

  readonly feed = computed(() => {
    const filter = this.filter.value
    const notifications = this.inbox.items.value.filter((it) => isAdmitted(filter, it))
    return mergeFeed(notifications, filter === 'all' || filter === 'directMessage' ? this.messageItems.value : [])
  })

  /** Not all of the feed is here, but soon. */
  readonly isFeedComing = computed(() => {
    const { isRefused, summary, folders } = this.messages
    const filter = this.filter.value
    if (isRefused.value || !(filter === 'directMessage' || (filter === 'all' && this.isPatient.value))) return false
    return folders.main.isLoading.value || (summary.value.requestCount > 0 && folders.requests.isLoading.value)
  })

  /** The messages couldn't be had, and nothing else is there: that isn't "none". */
  readonly isFeedUnknown = computed(() => {
    const { isRefused, folders } = this.messages
    const isAboutMessages = this.filter.value === 'directMessage'
    const isEmpty = this.filter.value === 'all' && this.feed.value.length === 0
    return !isRefused.value && folders.main.failure.value !== null && (isAboutMessages || isEmpty)
  })

  private readonly messageItems = computed((): readonly MessageItem[] => {
    const { isAvailable, summary, folders } = this.messages
    if (!isAvailable.value) return []
    const { requestCount: count, requestUnread } = summary.value
    const newest = folders.requests.items.value[0]?.time ?? null
    // Without its time it would stand first, and move away from under the finger.
    const isShown = count > 0 && !folders.requests.isLoading.value
    const requests = isShown ? [{ requests: { count, hasUnread: requestUnread > 0, newest } }] : []
    const conversations = folders.main.items.value.map((conversation) => ({ conversation }))
    // Before newer conversations, an old request would hold them back as well.
    const newer = conversations.filter(({ conversation: { time } }) => newest && time && time > newest).length
    return [...conversations.slice(0, newer), ...requests, ...conversations.slice(newer)]
  })

  /** Somebody may have been invited to keep a booklist. */
  readonly mayBeInvited = find(httpUtil).unpublishedContractsEnabled

  constructor(filter: NotificationFilter = 'all') {
    super()
    this.chosen.value = filter
    const poller = startPoller({
      wanted: () => 'messages',
      interval: () => newsInterval,
      isSeen: () => navigator.top.peek()?.controller === this,
      poll: this.messages.refreshInbox,
      onBroken: () => {},
    })
    this.onClose(poller)
  }

  protected override onReady(): void {
    super.onReady()
    void this.messages.refreshInbox()
    setTimeout(() => {
      this.isPatient.value = false
    }, patience)
  }

  select = (filter: NotificationFilter): void => {
    this.chosen.value = filter
  }

  override refresh = async (): Promise<boolean> => {
    const [isThere] = await Promise.all([this.inbox.refresh(), this.messages.refreshInbox()])
    return isThere
  }

  openGroup = (group: NotificationGroup): void => void navigator.push('/home/notification-group', group)

  openRequests = (): void => void navigator.push('/home/direct-message-requests')
}
