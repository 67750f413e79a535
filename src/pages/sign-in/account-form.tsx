import { CheckRow } from '../../common/legal/check-row'
import { VarnelBindIdentityPageText } from '../../text/groups/account/bind-identity-text'
import { LegalText } from '../../text/groups/account/legal-text'
import { VarnelLoginPageText } from '../../text/groups/account/login-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelInputInlineAction } from '../../ui/input/varnel-input-inline-action'
import { VarnelTabs } from '../../ui/tabs/varnel-tabs'
import styles from './account-form.module.css'
import type { AuthLoginController } from './auth-login-controller'

interface FormProps {
  readonly controller: AuthLoginController
}

/** The fields of signing in or of registering. They stand in a form so that password managers know them for one. */
export const AccountForm = ({ controller }: FormProps) => (
  <form class={styles.form} onSubmit={(event) => event.preventDefault()}>
    {controller.panel.value.mode === 'register' ? (
      <RegistrationFields controller={controller} />
    ) : (
      <LoginFields controller={controller} />
    )}
  </form>
)

function LoginFields({ controller }: FormProps) {
  const text = useText(VarnelLoginPageText)
  const { form } = controller
  return (
    <>
      <IdentifierField controller={controller} label={text.identifierLabel} />
      <CredentialMethod controller={controller} />
      {form.needsVerificationCode.value && (
        <div>
          <CodeField controller={controller} isLast />
          <p class={styles.hint}>{text.codeLoginHint}</p>
        </div>
      )}
      {form.needsPassword.value && (
        <div>
          <PasswordField controller={controller} autofill="current-password" />
          <VarnelPressable class={styles.forgot} roomy onTap={controller.openPasswordRecovery} data-key="login-forgot">
            {text.forgotPassword}
          </VarnelPressable>
        </div>
      )}
    </>
  )
}

function RegistrationFields({ controller }: FormProps) {
  const text = useText(VarnelLoginPageText)
  const { form } = controller
  return (
    <>
      <IdentifierField controller={controller} label={useText(VarnelBindIdentityPageText).emailLabel} />
      <VarnelInput
        text={form.displayName}
        label={text.displayNameLabel}
        textInputAction="next"
        autofill="nickname"
        data-key="login-display-name"
      />
      <CodeField controller={controller} />
      <PasswordField controller={controller} autofill="new-password" />
      <CheckRow
        label={useText(LegalText).agreement}
        value={form.termsAccepted.value}
        onChanged={controller.submission.value ? undefined : controller.setTermsAccepted}
        withPolicies
        data-key="login-terms-agreement"
      />
    </>
  )
}

const IdentifierField = ({ controller, label }: FormProps & { readonly label: string }) => (
  <VarnelInput
    text={controller.form.identifier}
    label={label}
    keyboardType="email"
    autocorrect={false}
    textInputAction="next"
    autofill="username"
    onChanged={controller.onIdentifierChanged}
    inputRef={controller.focus.refTo('identifier')}
    data-key="login-identifier"
  />
)

/** An address can be signed in to with a code as well; anything else takes the password. */
function CredentialMethod({ controller }: FormProps) {
  const text = useText(VarnelLoginPageText)
  const { identifierKind, identifier, credentialMode } = controller.form
  if (identifierKind.value === 'email') {
    return (
      <VarnelTabs
        look="segmented"
        items={[text.passwordMethod, text.verificationCodeMethod]}
        index={credentialMode.value === 'password' ? 0 : 1}
        onChanged={(index) => controller.selectCredentialMode(index === 0 ? 'password' : 'verificationCode')}
      />
    )
  }
  return identifier.value.trim() === '' ? null : <p class={styles.hint}>{text.accountPasswordOnly}</p>
}

const CodeField = ({ controller, isLast = false }: FormProps & { readonly isLast?: boolean }) => (
  <VarnelInput
    text={controller.form.code}
    label={useText(VarnelLoginPageText).verificationCodeLabel}
    digitsOnly
    maxInputLength={6}
    textInputAction={isLast ? 'done' : 'next'}
    onSubmitted={isLast ? controller.submit : undefined}
    autofill="one-time-code"
    trailing={<SendCodeButton controller={controller} />}
    inputRef={controller.focus.refTo('code')}
    data-key="login-verification-code"
  />
)

function SendCodeButton({ controller }: FormProps) {
  const text = useText(VarnelLoginPageText)
  const { isSending, retrySeconds } = controller.codes
  const idle = retrySeconds.value > 0 ? text.resendCode({ seconds: retrySeconds.value }) : text.sendCode
  return (
    <VarnelInputInlineAction
      label={isSending.value ? text.sendingCode : idle}
      onPressed={controller.canSendVerificationCode.value ? controller.sendVerificationCode : undefined}
    />
  )
}

const PasswordField = ({ controller, autofill }: FormProps & { autofill: 'current-password' | 'new-password' }) => (
  <VarnelInput
    text={controller.form.password}
    label={useText(VarnelLoginPageText).passwordLabel}
    obscureText
    textInputAction="done"
    onSubmitted={controller.submit}
    autofill={autofill}
    inputRef={controller.focus.refTo('password')}
    data-key="login-password"
  />
)
