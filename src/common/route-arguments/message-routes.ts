import type { DirectMessagePeer } from '../../api/messages/direct-message'

export const notificationFilters = ['all', 'update', 'interaction', 'system', 'directMessage'] as const
export type NotificationFilter = (typeof notificationFilters)[number]

/** What the notification center counts on its cards. */
export const notificationGroups = ['reply', 'like', 'subscription'] as const
export type NotificationGroup = (typeof notificationGroups)[number]

/** Whom "/direct-message" talks to. */
export class DirectMessageChatArgs {
  constructor(
    readonly peerUserId: string,
    /** As far as it is known before the server has said. */
    readonly peer: DirectMessagePeer | null = null,
  ) {}
}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/home/notification-center': NotificationFilter | undefined
    '/home/notification-group': NotificationGroup
    '/home/direct-message-requests': undefined
    '/direct-message': DirectMessageChatArgs
  }
}
