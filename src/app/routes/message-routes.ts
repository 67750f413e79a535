import type { RoutesOf } from '../../navigation/route'
import { placeholder } from './placeholder'

export const messageRoutes: RoutesOf<
  '/home/notification-center' | '/home/notification-group' | '/home/direct-message-requests' | '/direct-message'
> = {
  '/home/notification-center': placeholder,
  '/home/notification-group': placeholder,
  '/home/direct-message-requests': placeholder,
  '/direct-message': placeholder,
}
