import { computed, type Signal, signal } from '@preact/signals'
import type { AuthApi } from '../../api/auth/auth-api'
import { developerLog } from '../../core/developer-log'
import { graphemesOf } from '../../core/graphemes'
import { PageController } from '../../navigation/page-controller'
import { BackendApiError, invalidResponse } from '../../net/backend-api-error'
import { asFailure } from '../../platform/failure'
import { VarnelPasswordRecoveryPageText } from '../../text/groups/account/password-recovery-text'
import type { VarnelI18nService } from '../../text/i18n-service'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'

const shortestPassword = 8
const lengthOf = (text: string) => graphemesOf(text).length

/** Sets a new password for a reader who forgot the old one: first a code by e-mail, then the code with the password. */
export class PasswordRecoveryController extends PageController {
  readonly identifier = signal('')
  readonly code = signal('')
  readonly newPassword = signal('')
  readonly confirmation = signal('')

  readonly requesting = signal(false)
  readonly submitting = signal(false)
  /** Over which the last code went out; null before the first. */
  readonly channel = signal<string | null>(null)
  readonly isDone = signal(false)
  readonly requestError = signal<VarnelInlineError | null>(null)
  readonly submitError = signal<VarnelInlineError | null>(null)

  /** What is wrong with the new password as far as it is typed. */
  readonly validation = computed(() => {
    const [password, confirmation] = [this.newPassword.value, this.confirmation.value]
    if (password !== '' && lengthOf(password) < shortestPassword) return 'tooShort'
    return confirmation !== '' && confirmation !== password ? 'mismatch' : null
  })

  readonly canSubmit = computed(
    () =>
      this.channel.value !== null &&
      !this.submitting.value &&
      !this.isDone.value &&
      this.code.value.trim() !== '' &&
      this.newPassword.value !== '' &&
      this.confirmation.value !== '' &&
      this.validation.value === null,
  )

  constructor(
    private readonly authApi: AuthApi,
    private readonly i18n: VarnelI18nService,
  ) {
    super()
  }

  requestReset = async () => {
    const identifier = this.identifier.peek().trim()
    if (identifier === '') {
      this.requestError.value = () => textNow(VarnelPasswordRecoveryPageText).identifierRequired
      return
    }
    if (this.requesting.peek() || this.submitting.peek() || this.isDone.peek()) return
    this.submitError.value = null
    await this.run(this.requesting, this.requestError, 'requestFailed', async () => {
      const { channel } = await this.authApi.requestPasswordReset(identifier, this.i18n.localeTag.peek())
      if (channel === '') throw invalidResponse()
      this.channel.value = channel
    })
  }

  submit = async () => {
    const channel = this.channel.peek()
    if (!this.canSubmit.peek() || channel === null) return
    await this.run(this.submitting, this.submitError, 'submitFailed', async () => {
      const [identifier, code] = [this.identifier.peek().trim(), this.code.peek().trim()]
      await this.authApi.confirmPasswordReset(identifier, this.newPassword.peek(), channel, code)
      this.isDone.value = true
      for (const field of [this.code, this.newPassword, this.confirmation]) field.value = ''
    })
  }

  private async run(
    busy: Signal<boolean>,
    error: Signal<VarnelInlineError | null>,
    text: keyof typeof failureLogs,
    work: () => Promise<void>,
  ): Promise<void> {
    busy.value = true
    error.value = null
    try {
      await work()
    } catch (thrown) {
      const failure = asFailure(thrown)
      const isWorded = failure instanceof BackendApiError
      if (!isWorded) developerLog('PasswordRecoveryController', failureLogs[text], failure)
      error.value = isWorded ? failure.message : () => textNow(VarnelPasswordRecoveryPageText)[text]
    } finally {
      busy.value = false
    }
  }
}

const failureLogs = { requestFailed: '找回密码验证码发送失败', submitFailed: '找回密码确认失败' }
