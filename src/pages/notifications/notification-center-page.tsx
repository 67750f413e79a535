/*
 * Shows notifications and direct message conversations in one feed that the reader can filter. The
 * controller holds the groups, the filter and the merged feed, and the parts below read them while
 * rendering, so a tap goes to the controller and comes back as new values. `NotificationsBody`
 * deals first with an inbox that is loading or has failed, and the cards, the tabs and the feed
 * stand inside it. `Feed` then has waiting, failing and empty states of its own, because messages
 * arrive separately from notifications.
 */
import { openCollectionManagers } from '../../common/booklists/collection-managers-sheet'
import { ListEnd } from '../../common/lists/list-body'
import { ConversationRow } from '../../common/messages/conversation-row'
import { openDirectMessageChat } from '../../common/messages/open-direct-messages'
import { type NotificationFilter, notificationGroups } from '../../common/route-arguments/message-routes'
import { type PageProps, pageModule } from '../../navigation/route'
import { textScale, windowSize } from '../../platform/screen'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { DirectMessageText } from '../../text/groups/messages/direct-message-text'
import { VarnelNotificationCenterPageText } from '../../text/groups/notifications/notification-center-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { LazyList } from '../../ui/lists/lazy-list'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelTabs } from '../../ui/tabs/varnel-tabs'
import { NotificationCenterController } from './notification-center-controller'
import styles from './notification-center-page.module.css'
import type { FeedItem } from './notification-feed'
import { NotificationRow, sampleNotification } from './notification-row'
import { NotificationsBody } from './notifications-body'
import { RequestsRow } from './requests-row'
import { SummaryCards } from './summary-cards'

type Props = PageProps<NotificationCenterController>

/**
 * Cards to draw before the real numbers are known. With `unread: 0` they get no badge, since
 * `SummaryCards` draws one just for numbers above zero.
 */
const sampleGroups = notificationGroups.map((group) => ({ group, count: 10, unread: 0 }))

function NotificationCenterPage({ controller }: Props) {
  const text = useText(VarnelNotificationCenterPageText)
  // Used both in the ghost and in the loaded page, so that the title and the tabs keep their place
  // when the rows arrive. `NotificationsBody` returns either the ghost or its children, so the two
  // never stand there together.
  const header = (
    <header class={styles.header}>
      <h2 class={styles.title}>{text.feedTitle}</h2>
      <Filters controller={controller} />
    </header>
  )
  const ghost = (
    <>
      <SummaryCards groups={sampleGroups} />
      {header}
    </>
  )
  return (
    <VarnelPage title={text.title} backLabel={text.back} actions={<Actions controller={controller} />}>
      <NotificationsBody controller={controller} text={text} ghost={ghost}>
        <SummaryCards groups={controller.groups.value} onOpen={controller.openGroup} />
        {header}
        <Feed controller={controller} />
      </NotificationsBody>
    </VarnelPage>
  )
}

/**
 * Without unread notifications `onPressed` is undefined and the button shrinks to its check icon.
 * With some, it shows either the words or the icon, depending on the room, but never both. The
 * semantic label is the same in each case.
 */
function Actions({ controller: { inbox, mayBeInvited } }: Props) {
  const text = useText(VarnelNotificationCenterPageText)
  const { managerInvites } = useText(VarnelBooklistDetailPageText)
  const hasUnread = inbox.unread.value.length > 0
  // The width needed grows with the reader's text size: at a scale of 1.5 the window must be 540
  // wide before the words are shown instead of the icon.
  const hasRoom = windowSize.width.value >= 360 * textScale.value
  return (
    <>
      {mayBeInvited && (
        <VarnelButton
          leadingIcon="library"
          variant="plain"
          size="large"
          semanticLabel={managerInvites}
          onPressed={() => void openCollectionManagers(null)}
          data-key="manager-invites"
        />
      )}
      <span class={styles.readAll}>
        <VarnelButton
          label={hasUnread && hasRoom ? text.readAll : undefined}
          leadingIcon={hasUnread && hasRoom ? undefined : 'check'}
          variant="plainQuiet"
          size="small"
          semanticLabel={text.readAllSemanticLabel}
          onPressed={hasUnread ? () => void inbox.markAllRead() : undefined}
          data-key="notifications-read-all"
        />
      </span>
    </>
  )
}

/**
 * The tabs know positions, not filters. Labels, current index and the filter that a tap selects
 * must therefore all come from the same `filters` list, in the same order. `select` is taken off
 * the controller here, so it has to work without its receiver.
 */
function Filters({ controller: { filters, filter, select } }: Props) {
  const text = useText(VarnelNotificationCenterPageText)
  const messages = useText(DirectMessageText)
  // A record over the whole filter type, so a new filter doesn't compile until it has a label. The
  // one for direct messages comes from another group of texts.
  const labels: Readonly<Record<NotificationFilter, string>> = {
    all: text.filterAll,
    update: text.filterUpdate,
    interaction: text.filterInteraction,
    system: text.filterSystem,
    directMessage: messages.filter,
  }
  return (
    <VarnelTabs
      look="plain"
      items={filters.value.map((it) => labels[it])}
      index={filters.value.indexOf(filter.value)}
      onChanged={(index) => select(filters.value[index]!)}
      data-key="notification-filters"
    />
  )
}

/**
 * The order of the checks matters: waiting, then failed, then empty, then rows. If emptiness were
 * asked first, a feed that is still on its way would be announced as having nothing in it.
 */
function Feed({ controller }: Props) {
  const text = useText(VarnelNotificationCenterPageText)
  const messages = useText(DirectMessageText)
  const { main } = controller.messages.folders
  const filter = controller.filter.value
  const feed = controller.feed.value
  if (controller.isFeedComing.value) {
    return (
      <VarnelGhost>
        {Array.from({ length: 8 }, (_, index) => (
          <NotificationRow key={index} notification={sampleNotification} />
        ))}
      </VarnelGhost>
    )
  }
  if (controller.isFeedUnknown.value) {
    // Fetches the messages again and leaves the notifications alone: had those failed,
    // `NotificationsBody` would have shown its own state and this feed would not stand here.
    const retry = { label: messages.retry, onPress: () => void controller.messages.refreshInbox() }
    return <VarnelPageState drawing="letter" title={messages.loadFailed} action={retry} compact />
  }
  if (feed.length === 0) {
    // The text for a wholly empty centre needs both the filter `all` and an inbox without items.
    // An empty `update` tab gets the plainer text even when the inbox is empty too.
    const isAllEmpty = filter === 'all' && controller.inbox.items.value.length === 0
    const title = filter === 'directMessage' ? messages.inboxEmpty : isAllEmpty ? text.emptyAll : text.empty
    return <VarnelPageState drawing="letter" title={title} compact />
  }
  // The end of the list belongs to the main folder of conversations, so it is left out under
  // filters that show none of them.
  return (
    <>
      <LazyList count={feed.length} row={(index) => <Item controller={controller} item={feed[index]!} />} />
      {(filter === 'all' || filter === 'directMessage') && <ListEnd list={main} text={messages} />}
    </>
  )
}

/**
 * Feed items carry no tag; the key they have tells them apart. After the first two checks just a
 * conversation is left, so a further kind of item would fail to compile here until it gets a row.
 */
function Item({ controller, item }: Props & { readonly item: FeedItem }) {
  if ('notification' in item) {
    return <NotificationRow notification={item.notification} onTap={() => void controller.open(item.notification)} />
  }
  if ('requests' in item) return <RequestsRow {...item.requests} onTap={controller.openRequests} />
  const { peer } = item.conversation
  return (
    <ConversationRow conversation={item.conversation} onTap={() => void openDirectMessageChat(peer.userId, peer)} />
  )
}

export default pageModule({
  page: NotificationCenterPage,
  controller: (filter?: NotificationFilter) => new NotificationCenterController(filter),
})
