import { SendingNote } from '../../../common/sending/sending-note'
import { type PageProps, pageModule } from '../../../navigation/route'
import { VarnelBindIdentityPageText } from '../../../text/groups/account/bind-identity-text'
import { VarnelInlineError } from '../../../text/inline-error'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { VarnelPage } from '../../../ui/page/varnel-page'
import { BindIdentityController } from './bind-identity-controller'
import { EmailCodeField } from './email-code'
import styles from './security-form.module.css'

function BindIdentityPage({ controller }: PageProps<BindIdentityController>) {
  const text = useText(VarnelBindIdentityPageText)
  const { code, sending } = controller
  const isBusy = controller.isBusy.value
  return (
    <VarnelPage title={text.emailTitle} backLabel={text.back}>
      <form class={styles.form} onSubmit={(event) => event.preventDefault()}>
        <p class={styles.notice}>{text.emailDescription}</p>
        <VarnelInput
          text={controller.email}
          label={text.emailLabel}
          hint={text.emailHint}
          keyboardType="email"
          autocorrect={false}
          textInputAction="next"
          autofill="username"
          enabled={!isBusy}
          data-key="bind-email"
        />
        <EmailCodeField code={code} label={text.verificationCodeLabel} text={text} enabled={!isBusy} />
        <Proof controller={controller} />
        {code.error.value && (
          <p class={styles.error} role="alert">
            {VarnelInlineError.value(code.error.value)}
          </p>
        )}
        <SendingNote sending={sending} />
        <VarnelButton
          label={isBusy ? text.submitting : text.submit}
          size="large"
          loading={isBusy}
          onPressed={() => void controller.submit()}
          data-key="bind-submit"
        />
      </form>
    </VarnelPage>
  )
}

function Proof({ controller }: PageProps<BindIdentityController>) {
  const text = useText(VarnelBindIdentityPageText)
  const proof = controller.proof.value
  if (proof === 'nobody') return <p class={styles.warning}>{text.reauthUnavailable}</p>
  if (proof !== 'password') return <p class={styles.notice}>{text.oauthReauthHint}</p>
  return (
    <VarnelInput
      text={controller.password}
      label={text.currentPasswordLabel}
      hint={text.currentPasswordHint}
      obscureText
      textInputAction="done"
      autofill="current-password"
      enabled={!controller.isBusy.value}
      onSubmitted={controller.submit}
      data-key="bind-password"
    />
  )
}

export default pageModule({ page: BindIdentityPage, controller: () => new BindIdentityController() })
