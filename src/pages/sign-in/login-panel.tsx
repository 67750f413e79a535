import type { ComponentChildren } from 'preact'
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks'
import type { SignInProvider } from '../../common/sign-in-providers'
import { dropSecondTaps } from '../../navigation/second-taps'
import { keyboardInset } from '../../platform/screen'
import { VarnelLoginPageText } from '../../text/groups/account/login-text'
import { VarnelPasswordRecoveryPageText } from '../../text/groups/account/password-recovery-text'
import { VarnelRootText } from '../../text/groups/app/root-text'
import { VarnelGuestGateText } from '../../text/groups/components/guest-gate-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { useFieldInView } from '../../ui/input/use-field-in-view'
import { AccountForm } from './account-form'
import type { AuthLoginController } from './auth-login-controller'
import styles from './login-panel.module.css'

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
      {controller.hasNewPassword.value && (
        <p class={styles.success} role="status">
          {useText(VarnelPasswordRecoveryPageText).success}
        </p>
      )}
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

/** Scrolls into sight when there is a message. */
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

/** Accounts elsewhere that readers can sign in with. */
const ThirdPartyRow = ({ controller }: PanelProps) => (
  <div class={styles.providers}>
    {controller.providers.value.map((provider) => (
      <LoginChip key={provider} controller={controller} provider={provider} />
    ))}
  </div>
)

function LoginChip({ controller, provider }: PanelProps & { readonly provider: SignInProvider }) {
  const text = useText(VarnelLoginPageText)
  const submission = controller.submission.value
  const isApple = provider === 'apple'
  const name = isApple ? text.appleShort : text.googleShort
  return (
    <VarnelButton
      label={submission === provider ? text.submitting : name}
      semanticLabel={isApple ? text.appleAction : text.googleAction}
      leading={isApple ? <AppleLogo /> : <GoogleLogo />}
      variant="bordered"
      size="large"
      onPressed={submission ? undefined : () => controller.signInWith(provider)}
      data-key={`login-${provider}`}
    />
  )
}

/** In the colour of the text around it. */
const AppleLogo = () => (
  <svg viewBox="0 0 26 32" width="13" height="16" fill="currentColor" aria-hidden="true">
    <path d="M18.2 0c.3 2-.5 4-1.7 5.400-1.200 1.500-3.200 2.600-5 2.400-.3-1.900.6-3.900 1.700-5.200C14.500 1.100 16.600.1 18.200 0Z" />
    <path d="M24.900 10.900c-2 1.200-3.200 3.100-3.200 5.500 0 2.800 1.700 5 4.300 6-.6 1.900-1.600 3.700-2.800 5.400-1.200 1.700-2.500 3.500-4.500 3.500-1.900 0-2.500-1.100-4.800-1.100-2.300 0-3 1.100-4.800 1.200-1.900.1-3.400-1.900-4.700-3.600C1.800 24.200-.3 17.900 2.100 13.600c1.200-2.200 3.500-3.600 5.900-3.600 1.900 0 3.600 1.300 4.800 1.300 1.200 0 3.300-1.500 5.700-1.300 1 0 4.500.400 6.400 3.200Z" />
  </svg>
)

const GoogleLogo = () => (
  <svg viewBox="0 0 30 30" width="15" height="15" fill="none" stroke-width="5.600" aria-hidden="true">
    <path stroke="#ea4335" d="M4.700 9A12 12 0 0 1 23.500 6.500" />
    <path stroke="#fbbc05" d="M4.700 21A12 12 0 0 1 4.700 9" />
    <path stroke="#34a853" d="M23 23.900A12 12 0 0 1 4.700 21" />
    <path stroke="#4285f4" d="M15 15H27A12 12 0 0 1 23 23.900" />
  </svg>
)

/** Grows and shrinks with what it holds, instead of jumping. */
function AnimatedHeight({ children }: { children: ComponentChildren }) {
  const inner = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const content = inner.current!
    const outer = content.parentElement!
    const resized = new ResizeObserver(() => {
      outer.style.height = `${content.offsetHeight}px`
    })
    resized.observe(content)
    return () => resized.disconnect()
  }, [])
  return (
    <div class={styles.animated}>
      <div ref={inner}>{children}</div>
    </div>
  )
}
