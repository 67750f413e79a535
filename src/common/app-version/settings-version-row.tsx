import { useEffect, useState } from 'preact/hooks'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { asFailure } from '../../platform/failure'
import { VarnelSettingsPageText } from '../../text/groups/profile/settings-text'
import { textNow, useText } from '../../text/use-text'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { appUpdateService } from './app-update-service'
import { AppUpdateSheet } from './app-update-sheet'

/** The version of the app and, for readers with an account, of the server. A tap looks for a newer one. */
export function SettingsVersionRow({ showsServer = false }: { readonly showsServer?: boolean }) {
  const text = useText(VarnelSettingsPageText)
  const service = find(appUpdateService)
  const [label, setLabel] = useState('')
  const [revision, setRevision] = useState<string | null>(null)
  const [isChecking, setChecking] = useState(false)
  useEffect(() => {
    void service.versionLabel().then(setLabel)
    if (showsServer) void service.backendRevision().then(setRevision)
  }, [])
  const check = async () => {
    setChecking(true)
    await lookForUpdate()
    setChecking(false)
  }
  return (
    <VarnelSettingRow
      title={text.versionTitle}
      subtitle={revision ? text.versionBackend(revision) : undefined}
      minHeight={revision ? 72 : 56}
      value={label}
      enabled={!isChecking}
      onTap={() => void check()}
      data-key="settings-version"
    />
  )
}

async function lookForUpdate(): Promise<void> {
  const text = textNow(VarnelSettingsPageText)
  try {
    const info = await find(appUpdateService).check()
    if (info.updateAvailable) void AppUpdateSheet.show(info)
    else VarnelToast.show(text.versionUpToDate)
  } catch (thrown) {
    developerLog('AppUpdateService', '检查更新失败', asFailure(thrown))
    VarnelToast.show(text.versionUnavailable)
  }
}
