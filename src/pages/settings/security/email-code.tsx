import { computed, signal } from '@preact/signals'
import { authApi, type VerificationPurpose } from '../../../api/auth/auth-api'
import { VerificationCodeSender } from '../../../common/verification-code-sender'
import { developerLog } from '../../../core/developer-log'
import { find } from '../../../core/registry'
import { backendMessageOr } from '../../../net/backend-api-error'
import { asFailure } from '../../../platform/failure'
import { i18nService } from '../../../text/i18n-service'
import type { VarnelInlineError } from '../../../text/inline-error'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { VarnelInputInlineAction } from '../../../ui/input/varnel-input-inline-action'

interface EmailCodeOptions {
  readonly purpose: VerificationPurpose
  /** Empty while there is none to send a code to. */
  readonly address: () => string
  readonly failed: () => string
}

/** A code that the server sends to an address, and that the reader types to show that they can read it. */
export class EmailCode {
  readonly text = signal('')
  readonly error = signal<VarnelInlineError | null>(null)
  readonly sender: VerificationCodeSender

  constructor(private readonly options: EmailCodeOptions) {
    this.sender = new VerificationCodeSender(options.address)
  }

  readonly canSend = computed(() => this.options.address() !== '' && this.sender.isAllowed.value)

  send = async (): Promise<void> => {
    if (!this.canSend.peek()) return
    const { address, purpose, failed } = this.options
    this.error.value = null
    try {
      const locale = find(i18nService).localeTag.peek()
      await this.sender.send(() => find(authApi).requestVerificationCode(address(), locale, purpose))
    } catch (thrown) {
      const failure = asFailure(thrown)
      developerLog('EmailCode', 'was not sent', failure)
      this.error.value = backendMessageOr(failure, '') || failed
    }
  }
}

interface EmailCodeFieldProps {
  readonly code: EmailCode
  readonly label: string
  readonly hint?: string
  /** How many digits it has, where that is known. */
  readonly length?: number
  readonly text: {
    readonly sendCode: string
    readonly sendingCode: string
    readonly resendCode: (values: { seconds: number }) => string
  }
  readonly enabled: boolean
}

export function EmailCodeField({ code, label, hint, length, text, enabled }: EmailCodeFieldProps) {
  const { isSending, retrySeconds } = code.sender
  const idle = retrySeconds.value > 0 ? text.resendCode({ seconds: retrySeconds.value }) : text.sendCode
  return (
    <VarnelInput
      text={code.text}
      label={label}
      hint={hint}
      digitsOnly
      maxInputLength={length}
      textInputAction="next"
      autofill="one-time-code"
      enabled={enabled}
      trailing={
        <VarnelInputInlineAction
          label={isSending.value ? text.sendingCode : idle}
          onPressed={enabled && code.canSend.value ? code.send : undefined}
        />
      }
      data-key="email-code"
    />
  )
}
