import {
  DirectMessageChatArgs,
  type NotificationFilter,
  type NotificationGroup,
  notificationFilters,
  notificationGroups,
} from '../../common/route-arguments/message-routes'
import type { RoutesOf } from '../../navigation/route'

const oneOf = <const Word extends string>(words: readonly Word[], word: string | undefined): Word =>
  words.find((it) => it === word) ?? words[0]!

export const messageRoutes: RoutesOf<
  '/home/notification-center' | '/home/notification-group' | '/home/direct-message-requests' | '/direct-message'
> = {
  '/home/notification-center': {
    load: () => import('../../pages/notifications/notification-center-page'),
    address: ({ filter }): NotificationFilter => oneOf(notificationFilters, filter),
  },
  '/home/notification-group': {
    load: () => import('../../pages/notifications/notification-group-page'),
    address: ({ group }): NotificationGroup => oneOf(notificationGroups, group),
  },
  '/home/direct-message-requests': {
    load: () => import('../../pages/messages/direct-message-requests-page'),
  },
  '/direct-message': {
    load: () => import('../../pages/messages/chat-page'),
    address: ({ peerUserId }) => (peerUserId ? new DirectMessageChatArgs(peerUserId) : null),
  },
}
