import { SettingsVersionRow } from '../../common/app-version/settings-version-row'
import { VarnelPolicyLinks } from '../../common/legal/varnel-policy-links'
import { SettingsThemeModeRow } from '../../common/theme/settings-theme-mode-row'
import { navigator } from '../../navigation/navigator'
import { type PageProps, pageModule, type RouteName } from '../../navigation/route'
import { LegalText } from '../../text/groups/account/legal-text'
import { VarnelRootText } from '../../text/groups/app/root-text'
import { VarnelHomePageText } from '../../text/groups/home/home-text'
import { VarnelFeedbackPageText } from '../../text/groups/profile/feedback-text'
import { VarnelReadingPreferencesPageText } from '../../text/groups/profile/reading-preferences-text'
import { VarnelSettingsPageText } from '../../text/groups/profile/settings-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelSettingGroup } from '../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelSkeleton } from '../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../ui/states/varnel-skeleton-group'
import { SettingsController } from './settings-controller'
import styles from './settings-page.module.css'

type Props = PageProps<SettingsController>

type SettingsRoute = Extract<RouteName, `/profile/${string}` | '/safety'>
const open = (route: SettingsRoute) => () => void navigator.push(route)

function SettingsPage({ controller }: Props) {
  const text = useText(VarnelSettingsPageText)
  return (
    <VarnelPage title={text.title} backLabel={text.back} gap={24}>
      {controller.isLoading.value ? <SettingsPageSkeleton /> : <Settings controller={controller} />}
    </VarnelPage>
  )
}

function Settings({ controller }: Props) {
  const text = useText(VarnelSettingsPageText)
  const { betaNotice } = useText(VarnelRootText)
  const isLoggingOut = controller.isLoggingOut.value
  return (
    <>
      <AccountGroup controller={controller} />
      <GeneralGroup controller={controller} />
      <OtherGroup />
      <VarnelButton
        label={isLoggingOut ? text.loggingOut : text.logoutTitle}
        variant="danger"
        size="large"
        loading={isLoggingOut}
        onPressed={controller.confirmLogout}
        data-key="settings-logout"
      />
      <p class={styles.notice}>{betaNotice}</p>
    </>
  )
}

function AccountGroup({ controller }: Props) {
  const text = useText(VarnelSettingsPageText)
  const legal = useText(LegalText)
  return (
    <VarnelSettingGroup title={text.groupAccount}>
      <VarnelSettingRow
        title={text.editProfileTitle}
        value={controller.displayName.value}
        onTap={() => controller.openProfilePage('/profile/profile-edit')}
        data-key="settings-edit-profile"
      />
      <VarnelSettingRow
        title={text.accountSecurityTitle}
        value={controller.accountSummary.value}
        onTap={controller.openAccountSecurity}
        data-key="settings-account-security"
      />
      <VarnelSettingRow title={text.privacyTitle} onTap={open('/profile/settings/privacy')} />
      <VarnelSettingRow title={legal.terms} onTap={() => void VarnelPolicyLinks.open('terms')} />
      <VarnelSettingRow title={legal.privacy} onTap={() => void VarnelPolicyLinks.open('privacy')} />
      <VarnelSettingRow title={text.blockedUsersTitle} onTap={open('/safety')} data-key="settings-blocked-users" />
    </VarnelSettingGroup>
  )
}

function GeneralGroup({ controller }: Props) {
  const text = useText(VarnelSettingsPageText)
  const readingPreferences = useText(VarnelReadingPreferencesPageText)
  const { notificationsSemanticLabel } = useText(VarnelHomePageText)
  const { theme } = controller
  return (
    <VarnelSettingGroup title={text.groupGeneral}>
      <VarnelSettingRow
        title={text.languageTitle}
        value={controller.languageSummary.value}
        onTap={() => controller.openProfilePage('/profile/settings/language')}
        data-key="settings-language"
      />
      <VarnelSettingRow
        title={readingPreferences.title}
        onTap={open('/profile/settings/reading-preferences')}
        data-key="settings-reading-preferences"
      />
      {controller.hasAccount && (
        <VarnelSettingRow
          title={notificationsSemanticLabel}
          onTap={open('/profile/settings/notifications')}
          data-key="settings-notifications"
        />
      )}
      <SettingsThemeModeRow mode={theme.mode.value} enabled={!theme.isBusy.value} onSelected={theme.select} />
    </VarnelSettingGroup>
  )
}

function OtherGroup() {
  const text = useText(VarnelSettingsPageText)
  const { support } = useText(LegalText)
  const feedback = useText(VarnelFeedbackPageText)
  return (
    <VarnelSettingGroup title={text.groupOther}>
      <VarnelSettingRow title={text.ratingsTitle} onTap={open('/profile/my-ratings')} />
      <VarnelSettingRow title={support} onTap={() => void VarnelPolicyLinks.open('support')} />
      <VarnelSettingRow title={feedback.title} onTap={open('/profile/feedback')} />
      <SettingsVersionRow showsServer />
    </VarnelSettingGroup>
  )
}

/** Stands where the groups will be while the account's settings are on their way. */
const SettingsPageSkeleton = () => (
  <VarnelSkeletonGroup>
    <div class={styles.groups} data-key="settings-page-skeleton">
      {[3, 2, 2].map((rows, place) => (
        <div key={place} class={styles.group}>
          <VarnelSkeleton width={64} height={10} />
          <VarnelSkeleton height={rows * 56} radius="var(--radius-lg)" />
        </div>
      ))}
      <VarnelSkeleton height={44} radius="var(--pill)" />
    </div>
  </VarnelSkeletonGroup>
)

export default pageModule({ page: SettingsPage, controller: () => new SettingsController() })
