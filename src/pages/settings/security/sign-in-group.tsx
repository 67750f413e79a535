import type { AuthIdentityBinding } from '../../../api/auth/auth-user'
import type { PageProps } from '../../../navigation/route'
import { VarnelAccountSecurityPageText } from '../../../text/groups/account/account-security-text'
import { useText } from '../../../text/use-text'
import { VarnelSettingGroup } from '../../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../../ui/layout/varnel-setting-row'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import type { AccountSecurityController } from './account-security-controller'
import { RowAction, Trouble } from './security-rows'

type Props = PageProps<AccountSecurityController>

/** By what the reader can sign in. */
export function SignInGroup({ controller }: Props) {
  const text = useText(VarnelAccountSecurityPageText)
  const failure = controller.bindings.failure.value
  const others = controller.otherAccounts.value
  return (
    <VarnelSettingGroup title={text.bindingsTitle}>
      {failure ? (
        <Trouble controller={controller} title={text.bindingsFailed} />
      ) : (
        <>
          <Email controller={controller} />
          {others.map(({ identityId, provider, displayIdentifier }) => (
            <VarnelSettingRow
              key={identityId || provider}
              title={text.bindingProvider(provider.toLowerCase())}
              subtitle={text.bindingStatus(displayIdentifier)}
              minHeight={72}
            />
          ))}
          {others.length === 0 && <VarnelPageState title={text.noOAuthBindings} compact />}
        </>
      )}
    </VarnelSettingGroup>
  )
}

function Email({ controller }: Props) {
  const text = useText(VarnelAccountSecurityPageText)
  const email: AuthIdentityBinding | undefined = controller.email.value
  if (!email) {
    const hasTelegram = controller.otherAccounts.value.some(({ provider }) => provider.toLowerCase() === 'telegram')
    return (
      <VarnelSettingRow
        title={text.bindEmail}
        subtitle={hasTelegram ? text.telegramOnlyEmailHint : text.emailUnbound}
        onTap={() => void controller.openBindEmail()}
        data-key="account-security-bind-email"
      />
    )
  }
  // Who has no account name would be left with nothing to sign in by.
  const canUnlink = Boolean(controller.account.value.value?.accountName && email.identityId)
  return (
    <VarnelSettingRow
      title={text.bindingEmail}
      subtitle={text.bindingStatus(email.displayIdentifier)}
      minHeight={72}
      trailing={
        canUnlink && (
          <RowAction
            label={text.unlink}
            onPressed={() => void controller.confirmUnlink(email)}
            data-key="binding-email"
          />
        )
      }
    />
  )
}
