import { AppUpdateInfo, appUpdateApi } from '../../api/client/app-update-api'
import { developerLog } from '../../core/developer-log'
import { find, service } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { asFailure } from '../../platform/failure'
import { findNewerVersion } from '../../platform/newer-version'
import { openLink } from '../../platform/open-link'
import { readPackageInfo } from '../../platform/package-info'

/** Between two offers of the same version, in milliseconds. */
const oneDay = 86_400_000

const log = (text: string) => (thrown: unknown) => {
  developerLog('AppUpdateService', text, asFailure(thrown))
  return null
}

/** Knows of newer versions of the app, and leads to them: in a browser to one that lies ready, on a phone to its store. */
export class AppUpdateService {
  private readonly api = find(appUpdateApi)
  private readonly storage = find(localStorageService)
  private takeOver: (() => void) | null = null

  constructor(
    private readonly findNewer = findNewerVersion,
    private readonly readPackage = readPackageInfo,
  ) {}

  /** Whether the newer version is to be had outside the app; else it lies ready here. */
  get leadsAway(): boolean {
    return this.takeOver === null
  }

  versionLabel = async (): Promise<string> => {
    const { version, buildNumber } = await this.readPackage()
    return `${version} (${buildNumber})`
  }

  /** Null where the server doesn't say. */
  backendRevision = async (): Promise<string | null> => {
    const revision = await this.api.backendRevision().ask().catch(log('查询后端版本失败'))
    return revision === 'unknown' ? null : revision || null
  }

  check = async (): Promise<AppUpdateInfo> => {
    const { platform, buildNumber } = await this.readPackage()
    const distribution = platform === 'ios' ? 'app_store' : 'apk'
    const info = await this.api.check(platform, distribution, Number.parseInt(buildNumber, 10) || 0).ask()
    if (!info.updateAvailable || platform !== 'web') return info
    this.takeOver = (await this.findNewer())?.takeOver ?? null
    return this.takeOver ? info : AppUpdateInfo.with(info, { isOffered: false })
  }

  /** What to offer now. What the reader may decline is offered once a day. */
  async checkOnLaunch(): Promise<AppUpdateInfo | null> {
    const info = await this.check().catch(log('启动时检查更新失败'))
    if (!info?.updateAvailable) return null
    const { versionCode } = info
    const last = this.storage.lastUpdatePrompt
    const isDue = last?.versionCode !== versionCode || Date.now() - last.at.getTime() >= oneDay
    if (!info.mandatory && !isDue) return null
    this.storage.saveLastUpdatePrompt({ versionCode, at: new Date() })
    return info
  }

  /** Returns whether the reader is on the way to the newer version. */
  async open(info: AppUpdateInfo): Promise<boolean> {
    if (this.takeOver) {
      this.takeOver()
      return true
    }
    const needsLink = info.requiresDownloadLink && this.storage.hasUsableSession
    const link = needsLink ? await this.api.downloadLink().catch(log('换下载链接失败')) : null
    const address = link || info.url
    if (!address.startsWith('https://')) return false
    try {
      await openLink(address)
      return true
    } catch (thrown) {
      log('打开更新地址失败')(thrown)
      return false
    }
  }
}

export const appUpdateService = service('AppUpdateService', () => new AppUpdateService())
