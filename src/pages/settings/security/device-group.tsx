import type { AuthSession } from '../../../api/auth/auth-user'
import type { PageProps } from '../../../navigation/route'
import { VarnelFormat } from '../../../text/format'
import { VarnelAccountSecurityPageText } from '../../../text/groups/account/account-security-text'
import { useText } from '../../../text/use-text'
import { VarnelSettingGroup } from '../../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../../ui/layout/varnel-setting-row'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import type { AccountSecurityController } from './account-security-controller'
import { RowAction, Trouble } from './security-rows'

type Props = PageProps<AccountSecurityController>

/** Where the reader is signed in. */
export function DeviceGroup({ controller }: Props) {
  const text = useText(VarnelAccountSecurityPageText)
  const failure = controller.sessions.failure.value
  const devices = controller.devices.value
  const revoking = controller.revoking.value
  if (failure || devices.length === 0) {
    return (
      <VarnelSettingGroup title={text.sessionsTitle}>
        {failure ? (
          <Trouble controller={controller} title={text.sessionsFailed} />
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
