import type { DirectMessagePeer } from '../../api/messages/direct-message'
import { isGuest } from '../../core/present-account'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { destination } from '../../navigation/route'
import { Failure } from '../../platform/failure'
import { openSignIn } from '../guest/guest-gate'
import { AuthLoginRedirect } from '../route-arguments/auth-login-redirect'
import { DirectMessageChatArgs } from '../route-arguments/message-routes'
import { directMessageSession } from './direct-message-session'

const chat = '/direct-message'

/** Opens the conversation with somebody, or goes back to it where it is open below. Ends when the reader leaves it. */
export async function openDirectMessageChat(peerUserId: string, peer: DirectMessagePeer | null = null): Promise<void> {
  const args = new DirectMessageChatArgs(peerUserId, peer)
  if (isGuest()) return openSignIn(new AuthLoginRedirect(destination(chat, args)))
  if (!(await mayBeOpened())) return
  const open = navigator.pages.find(({ name, args }) => name === chat && isWith(peerUserId, args))
  if (open) navigator.popUntil((entry) => entry === open)
  else await navigator.push(chat, args)
}

const isWith = (peerUserId: string, args: unknown) =>
  args instanceof DirectMessageChatArgs && args.peerUserId === peerUserId

async function mayBeOpened(): Promise<boolean> {
  const session = find(directMessageSession)
  if (session.isAvailable.peek()) return true
  try {
    return await session.askAvailability()
  } catch (thrown) {
    if (!(thrown instanceof Failure)) throw thrown
    // Nobody has said no: the conversation's page tries again.
    return true
  }
}
