import { useContext } from 'preact/hooks'
import type { AppUpdateInfo } from '../../api/client/app-update-api'
import { find } from '../../core/registry'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import { VarnelAppUpdateText } from '../../text/groups/components/app-update-text'
import { textNow, useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { SheetTitleId } from '../../ui/sheets/sheet-title-id'
import { type SheetContentProps, VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { appUpdateService } from './app-update-service'
import styles from './app-update-sheet.module.css'

/** Once a launch: offers a newer version that is due, if the reader is still there. */
export async function offerUpdate(isWanted: () => boolean): Promise<void> {
  const info = await find(appUpdateService).checkOnLaunch()
  if (info && isWanted()) await AppUpdateSheet.show(info)
}

interface BodyProps extends SheetContentProps<void> {
  readonly info: AppUpdateInfo
}

/** Offers a newer version. One that the reader must have leaves no other way. */
export const AppUpdateSheet = {
  show: (info: AppUpdateInfo): Promise<void> =>
    VarnelSheet.show((props) => <AppUpdateBody info={info} {...props} />, {
      height: 400,
      dismissible: !info.mandatory,
      padding: '32px 20px 20px',
    }),
}

function AppUpdateBody({ info, close }: BodyProps) {
  const text = useText(VarnelAppUpdateText)
  const service = find(appUpdateService)
  const size = info.fileSize ? text.size({ size: text.megabytes(info.fileSize) }) : null
  const version = text.version({ version: `${info.versionName} (${info.versionCode})` })
  const update = async () => {
    if (!info.mandatory) close()
    if (info.requiresDownloadLink && service.leadsAway) VarnelToast.show(text.preparing)
    if (!(await service.open(info))) VarnelToast.show(textNow(VarnelErrorText).requestFailed)
  }
  return (
    <div class={styles.body} data-key="app-update">
      <h2 id={useContext(SheetTitleId)} class={styles.title}>
        {info.mandatory ? text.mandatoryTitle : text.title}
      </h2>
      <p class={styles.version}>{[version, size].filter(Boolean).join(' · ')}</p>
      <p class={styles.notes}>{info.releaseNotes}</p>
      <VarnelButton
        label={service.leadsAway ? text.store : text.download}
        size="large"
        onPressed={() => void update()}
        data-key="app-update-open"
      />
      {!info.mandatory && <VarnelButton label={text.later} variant="bordered" size="large" onPressed={() => close()} />}
    </div>
  )
}
