import { SettingsVersionRow } from '../../common/app-version/settings-version-row'
import { GuestSignInPrompt } from '../../common/guest/guest-sign-in-prompt'
import { openNotificationCenter } from '../../common/guest/open-notification-center'
import { appThemeModeService } from '../../common/theme/app-theme-mode-service'
import { SettingsThemeModeRow } from '../../common/theme/settings-theme-mode-row'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { pageModule } from '../../navigation/route'
import { VarnelProfilePageText } from '../../text/groups/profile/profile-text'
import { VarnelSettingsPageText } from '../../text/groups/profile/settings-text'
import { useText } from '../../text/use-text'
import { VarnelGlassIconButton } from '../../ui/glass/varnel-glass-icon-button'
import { VarnelSettingGroup } from '../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import styles from './guest-profile-tab.module.css'

/** The profile tab of a guest: the invitation, and what can be set without an account. */
function GuestProfileTab() {
  const text = useText(VarnelSettingsPageText)
  const { notificationsAction } = useText(VarnelProfilePageText)
  const theme = find(appThemeModeService)
  return (
    <div>
      <div class={styles.column}>
        <GuestSignInPrompt kind="profileTab" />
        <VarnelSettingGroup title={text.groupGeneral}>
          <VarnelSettingRow
            title={text.languageTitle}
            onTap={() => void navigator.push('/profile/settings/language')}
            data-key="settings-language"
          />
          <SettingsThemeModeRow mode={theme.mode.value} onSelected={(mode) => theme.apply(mode)} />
          <VarnelSettingRow
            title={text.privacyTitle}
            onTap={() => void navigator.push('/profile/settings/privacy')}
            data-key="settings-privacy"
          />
          <SettingsVersionRow />
        </VarnelSettingGroup>
      </div>
      <div class={styles.notifications}>
        <VarnelGlassIconButton label={notificationsAction} icon="bell" onTap={openNotificationCenter} />
      </div>
    </div>
  )
}

export default pageModule({ page: GuestProfileTab, controller: () => new PageController() })
