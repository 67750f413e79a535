import { navigator } from '../../navigation/navigator'
import type { Destination } from '../../navigation/route'
import { VarnelGuestGateText } from '../../text/groups/components/guest-gate-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { applicationTab } from '../application-tab'
import { AuthLoginRedirect } from '../route-arguments/auth-login-redirect'
import { openSignIn } from './guest-gate'

const mainPage = '/'

/** Closes everything above the main page; opens that page when it is not there. */
export function returnToMainPage(): void {
  if (navigator.pages.some(({ name }) => name === mainPage)) navigator.popUntil(({ name }) => name === mainPage)
  else void navigator.replaceAll(mainPage)
}

/** Where somebody goes who has no account any more, or gets none. */
export function leaveAccountPages(): void {
  applicationTab.value = 'home'
  returnToMainPage()
}

const isWhereGuestsMayBe = () => navigator.pages.every(({ isOpenToGuests }) => isOpenToGuests)

/** For a tab whose account was signed out in another: nothing of that account stays in sight. */
export function leavePagesOfFormerAccount(): void {
  if (!isWhereGuestsMayBe()) returnToMainPage()
}

/** Lets the reader stay where guests may be; anywhere else they can sign in and come back. */
export function continueAsGuestAfterSessionExpired(expiredUserId: string | undefined): void {
  if (isWhereGuestsMayBe()) {
    VarnelToast.show(textNow(VarnelGuestGateText).sessionExpired)
    return
  }
  const { name, args } = navigator.pages.at(-1)!
  returnToMainPage()
  openSignIn(new AuthLoginRedirect({ name, args } as Destination, { expectedUserId: expiredUserId }))
}
