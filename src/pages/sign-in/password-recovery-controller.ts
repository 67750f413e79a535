import { computed, type Signal, signal } from '@preact/signals'
import { authApi } from '../../api/auth/auth-api'
import { developerLog } from '../../core/developer-log'
import { graphemesOf } from '../../core/graphemes'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { BackendApiError, invalidResponse } from '../../net/backend-api-error'
import { asFailure } from '../../platform/failure'
import { VarnelPasswordRecoveryPageText } from '../../text/groups/account/password-recovery-text'
import { i18nService } from '../../text/i18n-service'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import { FieldFocus } from '../../ui/input/field-focus'

const shortestPassword = 8
const lengthOf = (text: string) => graphemesOf(text).length

/** Where the newest code is to be found. */
interface Delivery {
  readonly identifier: string
  readonly channel: string
}

/** Sets a new password for a reader who forgot the old one: first a code by e-mail, then the code with the password. */
export class PasswordRecoveryController extends PageController {
  private readonly authApi = find(authApi)
  private readonly delivery = signal<Delivery | null>(null)

  readonly identifier: Signal<string>
  readonly code = signal('')
  readonly newPassword = signal('')
  readonly confirmation = signal('')
  readonly focus = new FieldFocus<'identifier' | 'code'>()

  readonly requesting = signal(false)
  readonly submitting = signal(false)
  readonly requestError = signal<VarnelInlineError | null>(null)
  readonly submitError = signal<VarnelInlineError | null>(null)

  /** False again once the reader writes another address: the code is of no use for that one. */
  readonly isCodeSent = computed(() => this.delivery.value?.identifier === this.identifier.value.trim())

  readonly validation = computed(() => {
    const [password, confirmation] = [this.newPassword.value, this.confirmation.value]
    if (password !== '' && lengthOf(password) < shortestPassword) return 'tooShort'
    return confirmation !== '' && confirmation !== password ? 'mismatch' : null
  })

  readonly canSubmit = computed(
    () =>
      this.isCodeSent.value &&
      !this.submitting.value &&
      this.code.value.trim() !== '' &&
      this.newPassword.value !== '' &&
      this.confirmation.value !== '' &&
      this.validation.value === null,
  )

  constructor(identifier = '') {
    super()
    this.identifier = signal(identifier)
  }

  requestReset = async () => {
    const identifier = this.identifier.peek().trim()
    if (identifier === '') {
      this.requestError.value = () => textNow(VarnelPasswordRecoveryPageText).identifierRequired
      this.focus.moveTo('identifier')
      return
    }
    if (this.requesting.peek() || this.submitting.peek()) return
    this.submitError.value = null
    await this.run(this.requesting, this.requestError, 'requestFailed', async () => {
      const { channel } = await this.authApi.requestPasswordReset(identifier, find(i18nService).localeTag.peek())
      if (channel === '') throw invalidResponse()
      this.delivery.value = { identifier, channel }
      this.focus.moveTo('code')
    })
  }

  /** Leads back to signing in, with the address that now has a new password. */
  submit = async () => {
    const delivery = this.delivery.peek()
    if (!this.canSubmit.peek() || !delivery) return
    await this.run(this.submitting, this.submitError, 'submitFailed', async () => {
      const { identifier, channel } = delivery
      await this.authApi.confirmPasswordReset(identifier, this.newPassword.peek(), channel, this.code.peek().trim())
      if (!this.isClosed) navigator.pop(identifier)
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
