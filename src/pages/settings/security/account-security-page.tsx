import type { AuthIdentityBinding, AuthSession } from '../../../api/auth/auth-user'
import { VarnelPolicyLinks } from '../../../common/legal/varnel-policy-links'
import { SendingNote } from '../../../common/sending/sending-note'
import { navigator } from '../../../navigation/navigator'
import { type PageProps, pageModule } from '../../../navigation/route'
import { backendMessageOr } from '../../../net/backend-api-error'
import { VarnelFormat } from '../../../text/format'
import { VarnelAccountSecurityPageText } from '../../../text/groups/account/account-security-text'
import { LegalText } from '../../../text/groups/account/legal-text'
import { SafetyText } from '../../../text/groups/account/safety-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelSettingGroup } from '../../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../../ui/layout/varnel-setting-row'
import { VarnelPage } from '../../../ui/page/varnel-page'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import { AccountSecurityController } from './account-security-controller'

type Props = PageProps<AccountSecurityController>

function AccountSecurityPage({ controller }: Props) {
  const text = useText(VarnelAccountSecurityPageText)
  return (
    <VarnelPage title={text.title} backLabel={text.back} gap={24}>
      {controller.isLoading.value ? (
        <PageSkeleton />
      ) : (
        <>
          <Identity controller={controller} />
          <Protection controller={controller} />
          <Devices controller={controller} />
          <Bindings controller={controller} />
          <SendingNote sending={controller.revocation} />
          <Policies />
          <VarnelSettingGroup>
            <VarnelSettingRow
              title={text.deleteTitle}
              subtitle={text.deleteSubtitle}
              tone="danger"
              onTap={() => void controller.confirmDelete()}
              data-key="account-security-delete"
            />
          </VarnelSettingGroup>
        </>
      )}
    </VarnelPage>
  )
}

interface TroubleProps extends Props {
  readonly failure: unknown
  readonly fallback: string
}

function Trouble({ controller, failure, fallback }: TroubleProps) {
  const { retry } = useText(VarnelAccountSecurityPageText)
  return (
    <VarnelPageState
      title={backendMessageOr(failure, fallback)}
      action={{ label: retry, onPress: () => void controller.refresh() }}
      compact
    />
  )
}

function Identity({ controller }: Props) {
  const text = useText(VarnelAccountSecurityPageText)
  const { value, failure } = controller.account
  if (failure.value) return <Trouble controller={controller} failure={failure.value} fallback={text.accountFailed} />
  const { userId, accountName, email } = value.value!
  const loginAccount = accountName || email
  return (
    <VarnelSettingGroup>
      {loginAccount && <VarnelSettingRow title={text.loginAccountTitle} value={loginAccount} />}
      {userId && (
        <VarnelSettingRow
          title={text.userIdTitle}
          subtitle={userId}
          onTap={() => void controller.copyUserId()}
          data-key="account-security-user-id"
        />
      )}
    </VarnelSettingGroup>
  )
}

function Protection({ controller }: Props) {
  const text = useText(VarnelAccountSecurityPageText)
  const isFirst = controller.account.value.value?.hasPassword === false
  return (
    <VarnelSettingGroup>
      <VarnelSettingRow
        title={isFirst ? text.setPasswordTitle : text.changePasswordTitle}
        subtitle={isFirst ? text.setPasswordSubtitle : text.changePasswordSubtitle}
        onTap={() => void controller.openChangePassword()}
        data-key="account-security-password"
      />
      <VarnelSettingRow title={useText(SafetyText).title} onTap={() => void navigator.push('/safety')} />
    </VarnelSettingGroup>
  )
}

function Devices({ controller }: Props) {
  const text = useText(VarnelAccountSecurityPageText)
  const failure = controller.sessions.failure.value
  const devices = controller.devices.value
  const revoking = controller.revoking.value
  if (failure || devices.length === 0) {
    return (
      <VarnelSettingGroup title={text.sessionsTitle}>
        {failure ? (
          <Trouble controller={controller} failure={failure} fallback={text.sessionsFailed} />
        ) : (
          <VarnelPageState title={text.sessionsEmpty} compact />
        )}
      </VarnelSettingGroup>
    )
  }
  return (
    <VarnelSettingGroup title={text.sessionsTitle}>
      {devices.map((session) => (
        <Device key={session.sessionId} controller={controller} session={session} />
      ))}
      {devices.some(({ isCurrent }) => !isCurrent) && (
        <VarnelSettingRow
          title={revoking === '' ? text.revoking : text.revokeOthers}
          tone="danger"
          enabled={revoking === null}
          onTap={() => void controller.confirmRevokeOthers()}
          data-key="account-security-revoke-others"
        />
      )}
    </VarnelSettingGroup>
  )
}

function Device({ controller, session }: Props & { readonly session: AuthSession }) {
  const text = useText(VarnelAccountSecurityPageText)
  const { sessionId, isCurrent, lastSeenAt, createdAt } = session
  const lastUse = lastSeenAt ?? createdAt
  const revoking = controller.revoking.value
  return (
    <VarnelSettingRow
      title={isCurrent ? text.sessionCurrent : text.sessionOther}
      subtitle={lastUse ? text.sessionLastSeen({ time: VarnelFormat.relativeTime(lastUse) }) : undefined}
      minHeight={72}
      trailing={
        !isCurrent && (
          <RowAction
            label={revoking === sessionId ? text.revoking : text.revoke}
            onPressed={revoking === null ? () => void controller.confirmRevoke(sessionId) : undefined}
            data-key={`session-${sessionId}`}
          />
        )
      }
    />
  )
}

function Bindings({ controller }: Props) {
  const text = useText(VarnelAccountSecurityPageText)
  const failure = controller.bindings.failure.value
  const others = controller.otherAccounts.value
  return (
    <VarnelSettingGroup title={text.bindingsTitle}>
      {failure ? (
        <Trouble controller={controller} failure={failure} fallback={text.bindingsFailed} />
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

interface RowActionProps {
  readonly label: string
  readonly onPressed?: () => void
  readonly 'data-key': string
}

const RowAction = (props: RowActionProps) => <VarnelButton {...props} variant="plain" size="medium" />

function Policies() {
  const legal = useText(LegalText)
  const entries = {
    terms: legal.terms,
    privacy: legal.privacy,
    support: legal.support,
    'account-deletion': legal.dataRequest,
  } as const
  return (
    <VarnelSettingGroup>
      {(Object.keys(entries) as (keyof typeof entries)[]).map((slug) => (
        <VarnelSettingRow
          key={slug}
          title={entries[slug]}
          onTap={() => void VarnelPolicyLinks.open(slug)}
          data-key={`account-security-policy-${slug}`}
        />
      ))}
    </VarnelSettingGroup>
  )
}

const PageSkeleton = () => (
  <VarnelSkeletonGroup>
    {[2, 2, 3].map((rows, place) => (
      <VarnelSkeleton key={place} height={rows * 56} radius="var(--radius-lg)" />
    ))}
  </VarnelSkeletonGroup>
)

export default pageModule({ page: AccountSecurityPage, controller: () => new AccountSecurityController() })
