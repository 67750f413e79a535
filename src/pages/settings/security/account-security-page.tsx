import { VarnelPolicyLinks } from '../../../common/legal/varnel-policy-links'
import { SendingNote } from '../../../common/sending/sending-note'
import { navigator } from '../../../navigation/navigator'
import { type PageProps, pageModule } from '../../../navigation/route'
import { VarnelAccountSecurityPageText } from '../../../text/groups/account/account-security-text'
import { LegalText } from '../../../text/groups/account/legal-text'
import { SafetyText } from '../../../text/groups/account/safety-text'
import { useText } from '../../../text/use-text'
import { VarnelSettingGroup } from '../../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../../ui/layout/varnel-setting-row'
import { VarnelPage } from '../../../ui/page/varnel-page'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import { AccountSecurityController } from './account-security-controller'
import styles from './account-security-page.module.css'
import { DeviceGroup } from './device-group'
import { Trouble } from './security-rows'
import { SignInGroup } from './sign-in-group'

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
          <DeviceGroup controller={controller} />
          <SignInGroup controller={controller} />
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

function Identity({ controller }: Props) {
  const text = useText(VarnelAccountSecurityPageText)
  const { value, failure } = controller.account
  if (failure.value) return <Trouble controller={controller} title={text.accountFailed} />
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
    <div class={styles.skeleton}>
      {[2, 2, 3].map((rows, place) => (
        <VarnelSkeleton key={place} height={rows * 56} radius="var(--radius-lg)" />
      ))}
    </div>
  </VarnelSkeletonGroup>
)

export default pageModule({ page: AccountSecurityPage, controller: () => new AccountSecurityController() })
