import { VarnelLoginPageText } from '../../text/groups/account/login-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import type { AuthLoginController } from './auth-login-controller'
import { AppleLogo, GoogleLogo } from './provider-logos'
import type { SignInProvider } from './sign-in-providers'
import styles from './third-party-row.module.css'

interface ThirdPartyRowProps {
  readonly controller: AuthLoginController
}

/** Accounts elsewhere that readers can sign in with. */
export const ThirdPartyRow = ({ controller }: ThirdPartyRowProps) => (
  <div class={styles.row}>
    {controller.providers.value.map((provider) => (
      <LoginChip key={provider} controller={controller} provider={provider} />
    ))}
  </div>
)

function LoginChip({ controller, provider }: ThirdPartyRowProps & { readonly provider: SignInProvider }) {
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
