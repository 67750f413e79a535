import { computed, type Signal, signal } from '@preact/signals'
import { authApi } from '../../api/auth/auth-api'
import { Sending } from '../../common/sending/sending'
import { developerLog } from '../../core/developer-log'
import { graphemesOf } from '../../core/graphemes'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { backendMessageOr, invalidResponse } from '../../net/backend-api-error'
import { insistently } from '../../net/sent'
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

interface Reset extends Delivery {
  readonly password: string
  readonly code: string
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
  readonly requestError = signal<VarnelInlineError | null>(null)
  readonly sending = new Sending('PasswordRecoveryController', {
    send: async ({ identifier, password, channel, code }: Reset) => {
      await this.authApi.confirmPasswordReset(identifier, password, channel, code)
      return true
    },
    find: async ({ identifier, password }) => (await this.authApi.isPassword(identifier, password)) || null,
    failed: () => textNow(VarnelPasswordRecoveryPageText).submitFailed,
  })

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
      !this.sending.isBusy.value &&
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
    if (this.requesting.peek() || this.sending.isBusy.peek()) return
    this.sending.forgetError()
    this.requesting.value = true
    this.requestError.value = null
    try {
      const locale = find(i18nService).localeTag.peek()
      const { channel } = await insistently(() => this.authApi.requestPasswordReset(identifier, locale))
      if (channel === '') throw invalidResponse()
      this.delivery.value = { identifier, channel }
      this.focus.moveTo('code')
    } catch (thrown) {
      const failure = asFailure(thrown)
      developerLog('PasswordRecoveryController', '找回密码验证码发送失败', failure)
      this.requestError.value =
        backendMessageOr(failure, '') || (() => textNow(VarnelPasswordRecoveryPageText).requestFailed)
    } finally {
      this.requesting.value = false
    }
  }

  /** Leads back to signing in, with the address that now has a new password. */
  submit = async () => {
    const delivery = this.delivery.peek()
    if (!this.canSubmit.peek() || !delivery) return
    const sent = await this.sending.run({
      ...delivery,
      password: this.newPassword.peek(),
      code: this.code.peek().trim(),
    })
    if (sent?.end === 'done' && !this.isClosed) navigator.pop(delivery.identifier)
  }
}
