import { findExisting } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { VarnelGuestGateText } from '../../text/groups/components/guest-gate-text'
import { textNow } from '../../text/use-text'
import type { AuthLoginRedirect } from '../route-arguments/auth-login-redirect'

/** What a guest was about to do when the invitation to sign in came up. */
export type GuestGateScene =
  | 'bookWish'
  | 'bookshelf'
  | 'collection'
  | 'comment'
  | 'explain'
  | 'follow'
  | 'like'
  | 'notes'
  | 'notifications'
  | 'report'
  | 'retranslate'

let isInviting = false

export const hasAccountSession = (): boolean => findExisting(localStorageService)?.hasStoredSession ?? true

/** Whether an account action may go on. A guest is invited to sign in, and the action is not run. */
export function requireAccount(scene: GuestGateScene, redirect?: AuthLoginRedirect): boolean {
  if (hasAccountSession()) return true
  void promptSignIn(scene, redirect)
  return false
}

export async function promptSignIn(scene: GuestGateScene, redirect?: AuthLoginRedirect): Promise<void> {
  if (isInviting || !navigator.top.peek()) return
  isInviting = true
  const text = textNow(VarnelGuestGateText)
  try {
    const { VarnelSheet } = await import('../../ui/sheets/varnel-sheet')
    const agreed = await VarnelSheet.confirm({
      title: text.sceneTitle(scene),
      message: text.sceneMessage(scene),
      confirmLabel: text.signIn,
      cancelLabel: text.browseFirst,
    })
    if (agreed) openSignIn(redirect)
  } finally {
    isInviting = false
  }
}

export const openSignIn = (redirect?: AuthLoginRedirect): void => void navigator.push('/login', redirect)
