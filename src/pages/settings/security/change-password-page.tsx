import { SendingNote } from '../../../common/sending/sending-note'
import { navigator } from '../../../navigation/navigator'
import { type PageProps, pageModule } from '../../../navigation/route'
import { VarnelChangePasswordPageText } from '../../../text/groups/account/change-password-text'
import { VarnelInlineError } from '../../../text/inline-error'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { VarnelPage } from '../../../ui/page/varnel-page'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { ChangePasswordController } from './change-password-controller'
import { EmailCodeField } from './email-code'
import styles from './security-form.module.css'

type Props = PageProps<ChangePasswordController>

function ChangePasswordPage({ controller }: Props) {
  const text = useText(VarnelChangePasswordPageText)
  return (
    <VarnelPage title={controller.isFirst.value ? text.setTitle : text.title} backLabel={text.back}>
      <Content controller={controller} />
    </VarnelPage>
  )
}

function Content({ controller }: Props) {
  const text = useText(VarnelChangePasswordPageText)
  const result = controller.result.value
  if (result) {
    const count = result.revokedSessionCount
    return (
      <VarnelPageState
        drawing="moon"
        title={count < 1 ? text.success : text.successWithRevoked(count)}
        action={{ label: text.back, onPress: () => navigator.pop() }}
      />
    )
  }
  if (controller.hasFailed.value) {
    const retry = { label: text.retry, onPress: () => void controller.load() }
    return <VarnelPageState drawing="letter" title={text.loadFailed} action={retry} />
  }
  return controller.account.value ? (
    <Form controller={controller} />
  ) : (
    <VarnelSkeleton height={264} radius="var(--radius-lg)" />
  )
}

/** One form, so that a password manager keeps the new password with its account. */
function Form({ controller }: Props) {
  const text = useText(VarnelChangePasswordPageText)
  const { account, code, identifier, isFirst, method, sending, validation } = controller
  const isBusy = sending.isBusy.value
  const isByCode = method.value === 'emailCode'
  return (
    <form class={styles.form} onSubmit={(event) => event.preventDefault()}>
      <Notice controller={controller} />
      <input type="text" autocomplete="username" value={identifier.value} readOnly hidden />
      {identifier.value && account.value?.email && !isFirst.value && (
        <span class={styles.other}>
          <VarnelButton
            label={isByCode ? text.usePassword : text.useCode}
            variant="plain"
            size="medium"
            onPressed={isBusy ? undefined : controller.switchMethod}
            data-key="change-password-method"
          />
        </span>
      )}
      {isByCode ? (
        <EmailCodeField
          code={code}
          label={text.codeLabel}
          hint={text.codeHint}
          length={6}
          text={text}
          enabled={!isBusy}
        />
      ) : (
        <VarnelInput
          text={controller.currentPassword}
          label={text.currentLabel}
          hint={text.currentHint}
          obscureText
          textInputAction="next"
          autofill="current-password"
          enabled={!isBusy}
          data-key="change-password-current"
        />
      )}
      <VarnelInput
        text={controller.newPassword}
        label={text.newLabel}
        hint={text.newHint}
        obscureText
        textInputAction="next"
        autofill="new-password"
        enabled={!isBusy}
        data-key="change-password-new"
      />
      <VarnelInput
        text={controller.confirmation}
        label={text.confirmLabel}
        hint={text.confirmHint}
        obscureText
        textInputAction="done"
        autofill="new-password"
        enabled={!isBusy}
        onSubmitted={controller.submit}
        data-key="change-password-confirmation"
      />
      {code.error.value && (
        <p class={styles.error} role="alert">
          {VarnelInlineError.value(code.error.value)}
        </p>
      )}
      <SendingNote sending={sending} />
      {validation.value && !sending.words && (
        <p class={styles.warning} role="status">
          {text.validation(validation.value)}
        </p>
      )}
      <VarnelButton
        label={isBusy ? text.submitting : text.submit}
        size="large"
        loading={isBusy}
        onPressed={controller.canSubmit.value ? () => void controller.submit() : undefined}
        data-key="change-password-submit"
      />
    </form>
  )
}

function Notice({ controller }: Props) {
  const text = useText(VarnelChangePasswordPageText)
  const identifier = controller.identifier.value
  const isFirst = controller.isFirst.value
  if (identifier === '') return <p class={styles.error}>{isFirst ? text.setNeedsEmail : text.missingIdentifier}</p>
  return <p class={styles.notice}>{isFirst ? text.setNotice({ identifier }) : text.notice({ identifier })}</p>
}

export default pageModule({ page: ChangePasswordPage, controller: () => new ChangePasswordController() })
