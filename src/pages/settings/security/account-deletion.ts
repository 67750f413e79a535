import { computed, signal } from '@preact/signals'
import { authApi } from '../../../api/auth/auth-api'
import type { DeleteAccountRequest, Reauthentication } from '../../../api/auth/auth-requests'
import { Sending } from '../../../common/sending/sending'
import { type SignInProvider, signInProviders } from '../../../common/sign-in-providers'
import { resetAccountScopedSessions } from '../../../core/account-scope'
import { developerLog } from '../../../core/developer-log'
import { sameAccount } from '../../../core/present-account'
import { find } from '../../../core/registry'
import { eraseAccount } from '../../../core/storage/account-files'
import { localStorageService } from '../../../core/storage/local-storage-service'
import { PageController } from '../../../navigation/page-controller'
import { BackendApiError } from '../../../net/backend-api-error'
import { sendOnce } from '../../../net/sent'
import { asFailure } from '../../../platform/failure'
import { VarnelAccountSecurityPageText } from '../../../text/groups/account/account-security-text'
import { textNow } from '../../../text/use-text'
import { proveBy } from './second-proof'

/** What the reader types to confirm, in every language. */
export const deletionPhrase = 'delete_account'

/** Deletes the account at the server, and then everything that this device keeps of it. */
export class AccountDeletion extends PageController {
  private readonly storage = find(localStorageService)
  readonly confirmation = signal('')
  readonly password = signal('')
  /** Who says that the reader is the account's owner; null for the password. */
  readonly provider = signal<SignInProvider | null>(null)
  readonly isBusy = signal(false)
  /** No answer came to the last try: the account may be gone. */
  private mayBeGone = false
  readonly sending = new Sending('AccountSecurityController', {
    send: (request: DeleteAccountRequest) => this.remove(request),
    failed: () => textNow(VarnelAccountSecurityPageText).deleteFailed,
  })

  constructor(readonly providers: readonly SignInProvider[]) {
    super()
    this.provider.value = providers[0] ?? null
    for (const name of providers) void signInProviders[name].prepare?.()
  }

  readonly canDelete = computed(
    () =>
      !this.isBusy.value &&
      this.confirmation.value.trim() === deletionPhrase &&
      (this.provider.value !== null || this.password.value !== ''),
  )

  choose = (provider: SignInProvider | null): void => {
    this.provider.value = provider
    this.password.value = ''
  }

  /** True when the account is no more and the reader is a guest here. */
  run = async (): Promise<boolean> => {
    if (!this.canDelete.peek()) return false
    this.isBusy.value = true
    try {
      return await this.proveAndDelete()
    } catch (thrown) {
      developerLog('AccountSecurityController', '账号安全接口失败：注销账号', asFailure(thrown))
      this.sending.error.value = () => textNow(VarnelAccountSecurityPageText).deleteFailed
      return false
    } finally {
      this.password.value = ''
      this.isBusy.value = false
    }
  }

  private async proveAndDelete(): Promise<boolean> {
    const [userId, isSameAccount] = [this.storage.userId, sameAccount()]
    const provider = this.provider.peek()
    const proof: Reauthentication | null = provider
      ? await proveBy(provider)
      : { currentPassword: this.password.peek() }
    if (!proof || this.isClosed || !isSameAccount()) return false
    const sent = await this.sending.run({ ...proof, confirmation: deletionPhrase })
    if (sent?.end !== 'done') return false
    const isStillHere = isSameAccount()
    await forgetAccount(userId, isStillHere)
    return isStillHere
  }

  private async remove(request: DeleteAccountRequest): Promise<void> {
    const api = find(authApi)
    // Who was signed out elsewhere learns it here: after a lost answer it would look like the end of the account.
    if (!this.mayBeGone) await api.me().askServer()
    const sent = await sendOnce(() => api.deleteAccount(request))
    if (sent.end === 'done') return
    // The session went with the account.
    if (this.mayBeGone && sent.failure instanceof BackendApiError && sent.failure.isSessionExpired) return
    this.mayBeGone = sent.end === 'unknown'
    throw sent.failure
  }
}

/** The account is gone: whatever goes wrong here is no reason to stay. */
async function forgetAccount(userId: string | null, isStillHere: boolean): Promise<void> {
  const storage = find(localStorageService)
  const erasing = userId ? eraseAccount(userId) : Promise.resolve()
  if (isStillHere) {
    storage.clearAuthToken()
    resetAccountScopedSessions({ expiredUserId: userId ?? undefined })
  }
  for (const end of await Promise.allSettled([erasing, storage.flushSecrets()])) {
    if (end.status === 'rejected')
      developerLog('AccountSecurityController', '注销后清理设备失败', asFailure(end.reason))
  }
}
