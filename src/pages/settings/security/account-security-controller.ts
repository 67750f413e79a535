import { computed, signal } from '@preact/signals'
import { authApi } from '../../../api/auth/auth-api'
import type { AuthIdentityBinding, AuthSession, AuthUser } from '../../../api/auth/auth-user'
import { leaveAccountPages } from '../../../common/guest/guest-navigation'
import { Sending } from '../../../common/sending/sending'
import type { Latest, Read } from '../../../core/latest'
import { compareNewestFirst } from '../../../core/newest-first'
import { find } from '../../../core/registry'
import { navigator } from '../../../navigation/navigator'
import { PageController } from '../../../navigation/page-controller'
import { untilGone } from '../../../net/sent'
import { copyText } from '../../../platform/clipboard'
import { ignoreFailure } from '../../../platform/failure'
import { VarnelAccountSecurityPageText } from '../../../text/groups/account/account-security-text'
import { textNow } from '../../../text/use-text'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { showAccountDeletion } from './account-delete-sheet'
import { showUnlinking } from './identity-unlink-sheet'

const providers = ['google', 'apple', 'telegram', 'wechat', 'line', 'kakao']
const texts = () => textNow(VarnelAccountSecurityPageText)

/** A part of the page, which loads and fails on its own. */
class Part<T> {
  readonly value = signal<T | null>(null)
  /** Why there is nothing to show. */
  readonly failure = computed(() => (this.value.value || this.loads.busy.value ? null : this.loads.failure.value))

  constructor(
    private readonly loads: Latest,
    private readonly read: () => Read<T>,
  ) {}

  /** False when the server could not say it. */
  refresh = async (): Promise<boolean> => {
    await this.loads.run(this.read().ask, (value) => {
      this.value.value = value
    })
    return this.loads.failure.peek() === null
  }
}

/** By what the reader signs in and where they are signed in; the way to change it, and to leave for good. */
export class AccountSecurityController extends PageController {
  private readonly api = find(authApi)
  readonly account = new Part<AuthUser>(this.latest(), () => this.api.me())
  readonly sessions = new Part<readonly AuthSession[]>(this.latest(), () => this.api.sessions())
  readonly bindings = new Part<readonly AuthIdentityBinding[]>(this.latest(), () => this.api.identityBindings())
  /** The device that is being signed out; an empty text stands for all others. */
  readonly revoking = signal<string | null>(null)
  readonly revocation = new Sending('AccountSecurityController', {
    send: (sessionId: string) =>
      sessionId === '' ? this.api.revokeOtherSessions() : untilGone(() => this.api.revokeSession(sessionId))(),
    failed: () => texts().mutationFailed,
  })

  protected override onReady(): void {
    void this.refresh()
  }

  readonly isLoading = computed(() =>
    [this.account, this.sessions, this.bindings].some(({ value, failure }) => !value.value && !failure.value),
  )

  /** This device first, then the one that was used last. */
  readonly devices = computed(() =>
    (this.sessions.value.value ?? [])
      .filter(({ isCurrent, isActive }) => isCurrent || isActive)
      .toSorted((a, b) => Number(b.isCurrent) - Number(a.isCurrent) || compareNewestFirst(lastUseOf(a), lastUseOf(b))),
  )

  readonly email = computed(() =>
    (this.bindings.value.value ?? []).find(
      ({ identityType, status }) => identityType.toLowerCase() === 'email' && status === 'active',
    ),
  )

  readonly otherAccounts = computed(() =>
    (this.bindings.value.value ?? []).filter(({ identityType, provider, status }) => {
      const type = identityType.toLowerCase()
      return status === 'active' && (type === 'oauth' || (type === '' && providers.includes(provider.toLowerCase())))
    }),
  )

  refresh = async (): Promise<void> => {
    const [, , areBindingsKnown] = await Promise.all([
      this.account.refresh(),
      this.sessions.refresh(),
      this.bindings.refresh(),
    ])
    if (!areBindingsKnown && !this.isClosed && this.bindings.value.peek()) VarnelToast.show(texts().bindingsFailed)
  }

  copyUserId = async (): Promise<void> => {
    await copyText(this.account.value.peek()?.userId ?? '').then(
      () => VarnelToast.show(texts().userIdCopied),
      ignoreFailure,
    )
  }

  openChangePassword = async (): Promise<void> => {
    await navigator.push('/profile/settings/account-security/change-password')
    if (!this.isClosed) await this.refresh()
  }

  openBindEmail = async (): Promise<void> => {
    const isBound = await navigator.push('/profile/settings/account-security/bind-identity')
    if (isBound && !this.isClosed) await this.refresh()
  }

  confirmRevoke = async (sessionId: string): Promise<void> => {
    const text = texts()
    const isConfirmed = await VarnelSheet.confirm({
      title: text.revokeConfirmTitle,
      message: text.revokeConfirmMessage,
      confirmLabel: text.revoke,
      cancelLabel: text.cancel,
      danger: true,
    })
    if (isConfirmed) await this.revoke(sessionId)
  }

  confirmRevokeOthers = async (): Promise<void> => {
    const text = texts()
    const isConfirmed = await VarnelSheet.confirm({
      title: text.revokeOthersConfirmTitle,
      message: text.revokeOthersConfirmMessage,
      confirmLabel: text.revokeOthers,
      cancelLabel: text.cancel,
      danger: true,
    })
    if (isConfirmed) await this.revoke('')
  }

  /** Takes the address from the ways to sign in. */
  confirmUnlink = async ({ identityId }: AuthIdentityBinding): Promise<void> => {
    const end = await showUnlinking(identityId, this.hasNoPassword)
    if (end === 'setPassword') await this.openChangePassword()
    else if (end === 'unlinked') await this.refresh()
  }

  confirmDelete = async (): Promise<void> => {
    const end = await showAccountDeletion(this.bindings.value.peek() ?? [], this.hasNoPassword)
    if (end === 'setPassword') await this.openChangePassword()
    else if (end === 'deleted') leaveAccountPages()
  }

  private get hasNoPassword(): boolean {
    return this.account.value.peek()?.hasPassword === false
  }

  private async revoke(sessionId: string): Promise<void> {
    if (this.revocation.isBusy.peek()) return
    this.revoking.value = sessionId
    await this.revocation.run(sessionId)
    await this.sessions.refresh()
    this.revoking.value = null
  }
}

const lastUseOf = ({ lastSeenAt, createdAt }: AuthSession) => lastSeenAt ?? createdAt
