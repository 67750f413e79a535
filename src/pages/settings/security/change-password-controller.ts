import { computed, signal } from '@preact/signals'
import { authApi } from '../../../api/auth/auth-api'
import type { ChangePasswordRequest } from '../../../api/auth/auth-requests'
import type { AuthPasswordChangeResult, AuthUser } from '../../../api/auth/auth-user'
import { Sending } from '../../../common/sending/sending'
import { graphemesOf } from '../../../core/graphemes'
import { find } from '../../../core/registry'
import { PageController } from '../../../navigation/page-controller'
import { VarnelChangePasswordPageText } from '../../../text/groups/account/change-password-text'
import { textNow } from '../../../text/use-text'
import { EmailCode } from './email-code'

const shortestPassword = 8

/** Sets a new password, or the first one. The reader shows who they are by the old one, or by a code sent to them. */
export class ChangePasswordController extends PageController {
  private readonly api = find(authApi)
  private readonly loads = this.latest()
  readonly account = signal<AuthUser | null>(null)
  readonly method = signal<'currentPassword' | 'emailCode'>('currentPassword')
  readonly currentPassword = signal('')
  readonly newPassword = signal('')
  readonly confirmation = signal('')
  /** Says how many other devices were signed out; the page has done its work then. */
  readonly result = signal<AuthPasswordChangeResult | null>(null)
  readonly code = new EmailCode({
    purpose: 'change_password',
    address: () => this.account.value?.email ?? '',
    failed: () => textNow(VarnelChangePasswordPageText).codeDeliveryFailed,
  })
  readonly sending = new Sending('ChangePasswordController', {
    send: (request: ChangePasswordRequest) => this.api.changePassword(request),
    find: async ({ identifier, newPassword }) =>
      (await this.api.isPassword(identifier, newPassword)) ? { revokedSessionCount: 0 } : null,
    failed: () => textNow(VarnelChangePasswordPageText).submitFailed,
  })

  constructor() {
    super()
    this.onClose(() => this.code.sender.stop())
    void this.load()
  }

  load = (): Promise<void> =>
    this.loads.run(this.api.me().ask, (account) => {
      this.account.value = account
      if (account.hasPassword === false) this.method.value = 'emailCode'
    })

  readonly hasFailed = computed(
    () => !this.account.value && !this.loads.busy.value && this.loads.failure.value !== null,
  )

  readonly isFirst = computed(() => this.account.value?.hasPassword === false)

  /** By which the account is known; empty when there is nothing that a password could belong to. */
  readonly identifier = computed(() => {
    const account = this.account.value
    return (this.isFirst.value ? account?.email : account?.passwordIdentifier) ?? ''
  })

  /** Silent until both the proof and the new password are begun. */
  readonly validation = computed(() => {
    const [proof, password, confirmation] = [this.proof.value, this.newPassword.value, this.confirmation.value]
    if (proof.trim() === '' || password === '') return null
    if (graphemesOf(password).length < shortestPassword) return 'tooShort'
    if (this.method.value === 'currentPassword' && password === proof) return 'sameAsCurrent'
    return confirmation !== '' && confirmation !== password ? 'mismatch' : null
  })

  readonly canSubmit = computed(
    () =>
      !this.sending.isBusy.value &&
      this.identifier.value !== '' &&
      this.proof.value.trim() !== '' &&
      this.newPassword.value !== '' &&
      this.confirmation.value !== '' &&
      this.validation.value === null,
  )

  /** What was typed to prove who the reader is serves only one way. */
  switchMethod = (): void => {
    this.method.value = this.method.peek() === 'emailCode' ? 'currentPassword' : 'emailCode'
    this.currentPassword.value = this.code.text.value = ''
    this.sending.error.value = this.code.error.value = null
  }

  submit = async (): Promise<void> => {
    if (!this.canSubmit.peek()) return
    this.code.error.value = null
    const proof =
      this.method.peek() === 'emailCode'
        ? { verificationCode: this.code.text.peek().trim(), verificationChannel: 'email' }
        : { currentPassword: this.currentPassword.peek() }
    const newPassword = this.newPassword.peek()
    const sent = await this.sending.run({ identifier: this.identifier.peek(), newPassword, ...proof })
    if (sent?.end === 'done') this.result.value = sent.answer
  }

  private readonly proof = computed(() =>
    this.method.value === 'emailCode' ? this.code.text.value : this.currentPassword.value,
  )
}
