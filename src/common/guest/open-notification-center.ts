import { navigator } from '../../navigation/navigator'
import { destination } from '../../navigation/route'
import { AuthLoginRedirect } from '../route-arguments/auth-login-redirect'
import { requireAccount } from './guest-gate'

const route = '/home/notification-center'

export function openNotificationCenter(): void {
  if (requireAccount('notifications', new AuthLoginRedirect(destination(route)))) void navigator.push(route)
}
