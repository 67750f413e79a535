import { navigator } from '../../../navigation/navigator'
import { PageController } from '../../../navigation/page-controller'
import { pageModule } from '../../../navigation/route'
import { VarnelProfilePageText } from '../../../text/groups/profile/profile-text'
import { VarnelSettingsPageText } from '../../../text/groups/profile/settings-text'
import { useText } from '../../../text/use-text'
import { VarnelSettingRow } from '../../../ui/layout/varnel-setting-row'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import styles from './empty-profile-tab.module.css'

function ProfileTab() {
  const { readingEmpty } = useText(VarnelProfilePageText)
  const { title } = useText(VarnelSettingsPageText)
  return (
    <div class={styles.tab}>
      <VarnelPageState drawing="lamp" title={readingEmpty} />
      <VarnelSettingRow title={title} onTap={() => void navigator.push('/profile/settings')} data-key="open-settings" />
    </div>
  )
}

export default pageModule({ page: ProfileTab, controller: () => new PageController() })
