import { type Signal, signal } from '@preact/signals'
import { useContext, useEffect, useMemo, useState } from 'preact/hooks'
import type { AppUpdateInfo } from '../../api/client/app-update-api'
import { find } from '../../core/registry'
import type { AppPackage, InstallProgress } from '../../platform/app-installer'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import { VarnelAppUpdateText } from '../../text/groups/components/app-update-text'
import { textNow, useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { SheetTitleId } from '../../ui/sheets/sheet-title-id'
import { type SheetContentProps, VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelReadingProgressBar } from '../../ui/states/varnel-progress-bar'
import { VarnelSkeleton } from '../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../ui/states/varnel-skeleton-group'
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
  /** Until the phone is done with it, nobody closes the sheet. */
  readonly isInstalling: Signal<boolean>
}

/** Offers a newer version. One that the reader must have leaves no other way. */
export const AppUpdateSheet = {
  show(info: AppUpdateInfo): Promise<void> {
    const isInstalling = signal(false)
    return VarnelSheet.show((props) => <AppUpdateBody info={info} isInstalling={isInstalling} {...props} />, {
      height: 400,
      dismissible: !info.mandatory,
      locked: isInstalling,
      padding: '32px 20px 20px',
    })
  },
}

function AppUpdateBody({ info, isInstalling, close }: BodyProps) {
  const text = useText(VarnelAppUpdateText)
  const service = find(appUpdateService)
  /** What the phone installs itself, if anything. How much of it there is to fetch it has to say first. */
  const app = useMemo(() => service.packageOf(info), [])
  const [bytes, setBytes] = useState(app ? null : info.fileSize)
  const [progress, setProgress] = useState<InstallProgress | null>(null)
  const [hasFailed, setFailed] = useState(false)
  useEffect(() => {
    if (app) void service.downloadSize(app).then(setBytes)
  }, [])
  const isPreparing = app !== null && bytes === null
  const leadsAway = app === null && service.leadsAway
  const size = bytes ? text.size({ size: text.megabytes(bytes) }) : null
  const version = text.version({ version: `${info.versionName} (${info.versionCode})` })
  const install = async (app: AppPackage) => {
    isInstalling.value = true
    setFailed(false)
    const isTakenOver = await service.install(app, (told) => {
      setProgress(told)
      if (told !== 'merging' && told.total) setBytes(told.total)
    })
    isInstalling.value = false
    setProgress(null)
    setFailed(!isTakenOver)
  }
  const update = async () => {
    if (app) return install(app)
    if (!info.mandatory) close()
    if (info.requiresDownloadLink && leadsAway) VarnelToast.show(text.preparing)
    if (!(await service.open(info))) VarnelToast.show(textNow(VarnelErrorText).requestFailed)
  }
  return (
    <div class={styles.body} data-key="app-update">
      <h2 id={useContext(SheetTitleId)} class={styles.title}>
        {info.mandatory ? text.mandatoryTitle : text.title}
      </h2>
      <p class={styles.version}>{[version, size].filter(Boolean).join(' · ')}</p>
      <p class={styles.notes}>{info.releaseNotes}</p>
      {isInstalling.value && <InstallStatus progress={progress} />}
      {hasFailed && (
        <p class={styles.failed} role="alert">
          {text.failed}
        </p>
      )}
      <VarnelButton
        label={isPreparing ? text.preparing : leadsAway ? text.store : text.download}
        size="large"
        loading={isInstalling.value}
        onPressed={isPreparing ? undefined : () => void update()}
        data-key="app-update-open"
      />
      {!info.mandatory && (
        <VarnelButton
          label={text.later}
          variant="bordered"
          size="large"
          onPressed={isInstalling.value ? undefined : () => close()}
        />
      )}
    </div>
  )
}

/** How far the phone has come. */
function InstallStatus({ progress }: { readonly progress: InstallProgress | null }) {
  const text = useText(VarnelAppUpdateText)
  const { received, total } = progress === null || progress === 'merging' ? { received: 0, total: null } : progress
  const words = progress === 'merging' ? text.merging : progress ? text.downloadLine(received, total) : text.preparing
  return (
    <div class={styles.status}>
      {total === null ? (
        <VarnelSkeletonGroup>
          <VarnelSkeleton height={3} radius="var(--pill)" />
        </VarnelSkeletonGroup>
      ) : (
        <VarnelReadingProgressBar
          progress={received / total}
          color="var(--accent)"
          trackColor="var(--surface-sunken)"
        />
      )}
      <p>{words}</p>
    </div>
  )
}
