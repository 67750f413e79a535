/*
 * Shows the notifications of a single group, picked out of the whole inbox. The controller adds
 * just the group and this choice to `NotificationsController`, which loads the inbox and opens
 * what is tapped. `NotificationsBody` covers loading, failure and refreshing, so the page itself
 * has to handle no more than an empty group.
 */
import type { NotificationGroup } from '../../common/route-arguments/message-routes'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelNotificationCenterPageText } from '../../text/groups/notifications/notification-center-text'
import { VarnelNotificationGroupPageText } from '../../text/groups/notifications/notification-group-text'
import { useText } from '../../text/use-text'
import { LazyList } from '../../ui/lists/lazy-list'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { NotificationRow } from './notification-row'
import { NotificationsBody } from './notifications-body'
import { NotificationsController, typeOfGroup } from './notifications-controller'

class NotificationGroupController extends NotificationsController {
  /**
   * `group` is set after `super()` returns, so the constructor of the base class can't use it yet.
   */
  constructor(readonly group: NotificationGroup) {
    super()
  }

  /**
   * Filters anew at every read, and so follows the inbox. For the group `subscription` it keeps
   * the notifications of type `booklist`.
   */
  get notifications() {
    return this.inbox.items.value.filter(({ type }) => type === typeOfGroup[this.group])
  }
}

function NotificationGroupPage({ controller }: PageProps<NotificationGroupController>) {
  const text = useText(VarnelNotificationGroupPageText)
  const groups = useText(VarnelNotificationCenterPageText)
  // Read once per render, so that the count and the rows below come from the same array and an
  // index under `count` always finds its notification.
  const { group, notifications } = controller
  return (
    <VarnelPage title={groups.groupName(group)} backLabel={text.back}>
      <NotificationsBody controller={controller} text={text}>
        {notifications.length === 0 && <VarnelPageState drawing="letter" title={text.empty} />}
        <LazyList
          count={notifications.length}
          row={(index) => {
            const notification = notifications[index]!
            const open = () => void controller.open(notification)
            return <NotificationRow key={notification.id} notification={notification} onTap={open} />
          }}
        />
      </NotificationsBody>
    </VarnelPage>
  )
}

export default pageModule({
  page: NotificationGroupPage,
  controller: (group: NotificationGroup) => new NotificationGroupController(group),
})
