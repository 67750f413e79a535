import { useEffect, useState } from 'preact/hooks'
import { readPackageInfo } from '../../platform/package-info'
import { VarnelSettingsPageText } from '../../text/groups/profile/settings-text'
import { useText } from '../../text/use-text'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import { VarnelToast } from '../../ui/toast/varnel-toast'

/** The version of the app. There is no service yet that knows of newer ones. */
export function SettingsVersionRow() {
  const text = useText(VarnelSettingsPageText)
  const [label, setLabel] = useState('')
  useEffect(() => {
    void readPackageInfo().then(({ version, buildNumber }) => setLabel(`${version} (${buildNumber})`))
  }, [])
  return (
    <VarnelSettingRow
      title={text.versionTitle}
      value={label}
      onTap={() => VarnelToast.show(text.versionUnavailable)}
      data-key="settings-version"
    />
  )
}
