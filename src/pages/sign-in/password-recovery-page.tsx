import type { ReadonlySignal } from '@preact/signals'
import { authApi } from '../../api/auth/auth-api'
import { find } from '../../core/registry'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelPasswordRecoveryPageText } from '../../text/groups/account/password-recovery-text'
import { i18nService } from '../../text/i18n-service'
import { VarnelInlineError } from '../../text/inline-error'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelInputInlineAction } from '../../ui/input/varnel-input-inline-action'
import { VarnelPage } from '../../ui/page/varnel-page'
import { PasswordRecoveryController } from './password-recovery-controller'
import styles from './password-recovery-page.module.css'

type Props = PageProps<PasswordRecoveryController>

function PasswordRecoveryPage({ controller }: Props) {
  const text = useText(VarnelPasswordRecoveryPageText)
  const hasChannel = controller.channel.value !== null
  const isDone = controller.isDone.value
  return (
    <VarnelPage title={text.title} backLabel={text.back}>
      <p class={styles.description}>{text.description}</p>
      <VarnelInput
        text={controller.identifier}
        hint={text.identifierLabel}
        keyboardType="email"
        autocorrect={false}
        textInputAction="next"
        onSubmitted={controller.requestReset}
        autofill="username"
        enabled={!hasChannel && !isDone}
        data-key="recovery-identifier"
      />
      <ErrorText error={controller.requestError} />
      <RequestButton controller={controller} />
      {hasChannel && !isDone && <NewPassword controller={controller} />}
      {isDone && (
        <p class={styles.done} role="status" data-key="recovery-done">
          {text.success}
        </p>
      )}
    </VarnelPage>
  )
}

function RequestButton({ controller }: Props) {
  const text = useText(VarnelPasswordRecoveryPageText)
  const idle = controller.channel.value === null ? text.requestCode : text.resend
  const isRequesting = controller.requesting.value
  return (
    <VarnelButton
      label={isRequesting ? text.requesting : idle}
      loading={isRequesting}
      onPressed={controller.isDone.value ? undefined : controller.requestReset}
      variant="ink"
      size="large"
      data-key="recovery-request"
    />
  )
}

/** The second step: the code that came by e-mail, and the new password twice. */
function NewPassword({ controller }: Props) {
  const text = useText(VarnelPasswordRecoveryPageText)
  const { requesting, submitting, validation, canSubmit } = controller
  return (
    <form class={styles.step} onSubmit={(event) => event.preventDefault()}>
      <p class={styles.sent} role="status">
        {text.codeSent}
      </p>
      <VarnelInput
        text={controller.code}
        hint={text.verificationCodeLabel}
        digitsOnly
        maxInputLength={6}
        textInputAction="next"
        autofill="one-time-code"
        enabled={!submitting.value}
        trailing={
          <VarnelInputInlineAction
            label={requesting.value ? text.requesting : text.resend}
            onPressed={requesting.value ? undefined : controller.requestReset}
          />
        }
        data-key="recovery-code"
      />
      <VarnelInput
        text={controller.newPassword}
        hint={text.newPasswordLabel}
        obscureText
        textInputAction="next"
        autofill="new-password"
        data-key="recovery-password"
      />
      <VarnelInput
        text={controller.confirmation}
        hint={text.confirmPasswordLabel}
        obscureText
        textInputAction="done"
        onSubmitted={controller.submit}
        autofill="new-password"
        data-key="recovery-confirmation"
      />
      <ErrorText error={controller.submitError} otherwise={validation.value && text.validation(validation.value)} />
      <VarnelButton
        label={submitting.value ? text.submitting : text.submit}
        loading={submitting.value}
        onPressed={canSubmit.value || submitting.value ? controller.submit : undefined}
        variant="ink"
        size="large"
        data-key="recovery-submit"
      />
    </form>
  )
}

interface ErrorTextProps {
  readonly error: ReadonlySignal<VarnelInlineError | null>
  readonly otherwise?: string | null
}

const ErrorText = ({ error, otherwise }: ErrorTextProps) => (
  <p class={styles.error} role="alert">
    {error.value ? VarnelInlineError.value(error.value) : otherwise}
  </p>
)

export default pageModule({
  page: PasswordRecoveryPage,
  controller: () => new PasswordRecoveryController(find(authApi), find(i18nService)),
})
