import { useEffect, useRef } from 'preact/hooks'
import { dropSecondTaps } from '../../navigation/second-taps'
import { keyboardInset } from '../../platform/screen'
import { VarnelLoginPageText } from '../../text/groups/account/login-text'
import { VarnelRootText } from '../../text/groups/app/root-text'
import { VarnelGuestGateText } from '../../text/groups/components/guest-gate-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { useFieldInView } from '../../ui/input/use-field-in-view'
import { AccountForm } from './account-form'
import { AnimatedHeight } from './animated-height'
import type { AuthLoginController } from './auth-login-controller'
import styles from './login-panel.module.css'
import { ThirdPartyRow } from './third-party-row'

interface PanelProps {
  readonly controller: AuthLoginController
}

/** A sheet at the foot of a phone, a card at the side of a wide screen; the keyboard lifts both. */
export function LoginPanel({ controller }: PanelProps) {
  const panel = useFieldInView<HTMLElement>()
  useEffect(() => dropSecondTaps(panel.current!, () => controller.panel.peek()), [])
  return (
    <div class={styles.place} style={{ '--keyboard': `${keyboardInset.value}px` }}>
      <section ref={panel} class={styles.panel} data-ready={controller.isReady.value} data-key="login-panel">
        <PanelContent controller={controller} />
      </section>
    </div>
  )
}

function PanelContent({ controller }: PanelProps) {
  const app = useText(VarnelRootText)
  const text = useText(VarnelLoginPageText)
  return (
    <div class={styles.content}>
      <p class={styles.notice}>{app.betaNotice}</p>
      <h1 class={styles.title}>{app.title}</h1>
      <p class={styles.tagline}>{text.tagline}</p>
      <AnimatedHeight>
        {controller.panel.value.formExpanded ? <AccountForm controller={controller} /> : <div class={styles.strip} />}
      </AnimatedHeight>
      <ErrorLine message={controller.errorMessage} />
      <PrimaryButton controller={controller} />
      {controller.providers.value.length > 0 && <ThirdPartyRow controller={controller} />}
      <ModeSwitchLine controller={controller} />
      {controller.canLeave && controller.atPanelRoot.value && (
        <VarnelPressable class={styles.leave} roomy onTap={controller.leave} data-key="login-leave">
          {useText(VarnelGuestGateText).browseFirst}
        </VarnelPressable>
      )}
    </div>
  )
}

/** Comes into sight with what it says. */
function ErrorLine({ message }: { readonly message: string }) {
  const line = useRef<HTMLParagraphElement>(null)
  useEffect(() => {
    if (message) line.current!.scrollIntoView({ block: 'nearest' })
  }, [message])
  return (
    <p ref={line} class={styles.error} role="alert" data-key="login-error">
      {message}
    </p>
  )
}

function PrimaryButton({ controller }: PanelProps) {
  const text = useText(VarnelLoginPageText)
  const { mode, formExpanded } = controller.panel.value
  const submission = controller.submission.value
  const action = mode === 'register' ? text.registerAction : text.loginAction
  const look = { variant: 'ink', size: 'large', 'data-key': 'login-primary' } as const
  if (!formExpanded) {
    const onPressed = submission ? undefined : controller.expandForm
    return <VarnelButton {...look} label={text.continueWithAccount} onPressed={onPressed} />
  }
  const isMine = submission === 'account'
  return (
    <VarnelButton
      {...look}
      label={isMine ? text.submitting : action}
      loading={isMine}
      onPressed={submission && !isMine ? undefined : controller.submit}
    />
  )
}

/** Leads from signing in to registering, and back. */
function ModeSwitchLine({ controller }: PanelProps) {
  const text = useText(VarnelLoginPageText)
  const isLogin = controller.panel.value.mode === 'login'
  return (
    <p class={styles.switch}>
      {isLogin ? text.noAccount : text.haveAccount}
      <VarnelPressable
        class={styles.link}
        roomy
        onTap={() => controller.selectMode(isLogin ? 'register' : 'login')}
        data-key="login-switch-mode"
      >
        {isLogin ? text.createAccount : text.loginTab}
      </VarnelPressable>
    </p>
  )
}
