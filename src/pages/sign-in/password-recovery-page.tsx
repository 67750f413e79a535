import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelPasswordRecoveryPageText } from '../../text/groups/account/password-recovery-text'
import { VarnelInlineError } from '../../text/inline-error'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelInputInlineAction } from '../../ui/input/varnel-input-inline-action'
import { VarnelPage } from '../../ui/page/varnel-page'
import { PasswordRecoveryController } from './password-recovery-controller'
import styles from './password-recovery-page.module.css'

type Props = PageProps<PasswordRecoveryController>

/** All fields stand in one form, so that a password manager keeps the new password with its address. */
function PasswordRecoveryPage({ controller }: Props) {
  const text = useText(VarnelPasswordRecoveryPageText)
  return (
    <VarnelPage title={text.title} backLabel={text.back}>
      <form class={styles.form} onSubmit={(event) => event.preventDefault()}>
        <p class={styles.description}>{text.description}</p>
        <VarnelInput
          text={controller.identifier}
          label={text.identifierLabel}
          keyboardType="email"
          autocorrect={false}
          textInputAction="send"
          onSubmitted={controller.requestReset}
          autofill="username"
          enabled={!controller.sending.isBusy.value}
          inputRef={controller.focus.refTo('identifier')}
          data-key="recovery-identifier"
        />
        <ErrorText words={controller.requestError.value && VarnelInlineError.value(controller.requestError.value)} />
        {controller.isCodeSent.value ? (
          <NewPassword controller={controller} />
        ) : (
          <RequestButton controller={controller} />
        )}
      </form>
    </VarnelPage>
  )
}

function RequestButton({ controller }: Props) {
  const text = useText(VarnelPasswordRecoveryPageText)
  const isRequesting = controller.requesting.value
  return (
    <VarnelButton
      label={isRequesting ? text.requesting : text.requestCode}
      loading={isRequesting}
      onPressed={controller.requestReset}
      variant="ink"
      size="large"
      data-key="recovery-request"
    />
  )
}

/** The second step: the code that came by e-mail, and the new password twice. */
function NewPassword({ controller }: Props) {
  const text = useText(VarnelPasswordRecoveryPageText)
  const { requesting, sending, validation, canSubmit } = controller
  const isSubmitting = sending.isBusy.value
  return (
    <>
      <p class={styles.sent} role="status">
        {text.codeSent}
      </p>
      <VarnelInput
        text={controller.code}
        label={text.verificationCodeLabel}
        digitsOnly
        maxInputLength={6}
        textInputAction="next"
        autofill="one-time-code"
        enabled={!isSubmitting}
        trailing={
          <VarnelInputInlineAction
            label={requesting.value ? text.requesting : text.resend}
            onPressed={requesting.value ? undefined : controller.requestReset}
          />
        }
        inputRef={controller.focus.refTo('code')}
        data-key="recovery-code"
      />
      <VarnelInput
        text={controller.newPassword}
        label={text.newPasswordLabel}
        obscureText
        textInputAction="next"
        autofill="new-password"
        data-key="recovery-password"
      />
      <VarnelInput
        text={controller.confirmation}
        label={text.confirmPasswordLabel}
        obscureText
        textInputAction="done"
        onSubmitted={controller.submit}
        autofill="new-password"
        data-key="recovery-confirmation"
      />
      <ErrorText words={sending.words ?? (validation.value && text.validation(validation.value))} />
      <VarnelButton
        label={isSubmitting ? text.submitting : text.submit}
        loading={isSubmitting}
        onPressed={canSubmit.value || isSubmitting ? controller.submit : undefined}
        variant="ink"
        size="large"
        data-key="recovery-submit"
      />
    </>
  )
}

const ErrorText = ({ words }: { readonly words: string | null }) => (
  <p class={styles.error} role="alert">
    {words}
  </p>
)

export default pageModule({
  page: PasswordRecoveryPage,
  controller: (identifier: string | undefined) => new PasswordRecoveryController(identifier),
})
