import { AppUpdateInfo, appUpdateApi } from '../../api/client/app-update-api'
import { developerLog } from '../../core/developer-log'
import { find, service } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { type AppInstaller, type AppPackage, appInstaller, type InstallProgress } from '../../platform/app-installer'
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

/** Packages of builds under test lie where nobody can guess. */
const packagePath = /^\/download\/test\/[0-9a-f]{32}\/varnel-test-[a-z][a-z0-9-]{1,19}-\d{1,10}-[0-9a-f]{8}\.apk$/

/** Phones install only what comes from our own host. */
function isOurs(address: string): boolean {
  if (!URL.canParse(address)) return false
  const { protocol, host, pathname, search } = new URL(address)
  const isHost = host === import.meta.env.VITE_RELEASE_HOST
  return protocol === 'https:' && isHost && search === '' && packagePath.test(pathname)
}

const isWithin = (bytes: number, most: number) => Number.isInteger(bytes) && bytes >= 0 && bytes <= most

/**
 * Knows of newer versions of the app, and leads to them: in a browser to one that lies ready, on a phone to its store, or to
 * a package that the phone installs itself.
 */
export class AppUpdateService {
  private readonly api = find(appUpdateApi)
  private readonly storage = find(localStorageService)
  private takeOver: (() => void) | null = null

  constructor(
    private readonly findNewer = findNewerVersion,
    private readonly readPackage = readPackageInfo,
    private readonly installer: AppInstaller | null = appInstaller,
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

  /** What the phone can fetch and install itself; null for a version that is to be had elsewhere. */
  packageOf({ isFile, requiresDownloadLink, url, mirrors, fileSize: size, sha256 }: AppUpdateInfo): AppPackage | null {
    const isWhole = isFile && !requiresDownloadLink && size !== null && size > 0 && sha256.length === 64
    return this.installer && isWhole && isOurs(url) ? { url, mirrors, size, sha256 } : null
  }

  /** How many bytes the phone would fetch. */
  downloadSize = async (app: AppPackage): Promise<number> => {
    const size = await this.installer?.downloadSize(app).catch(log('查询 APK 下载大小失败'))
    return size && isWithin(size, app.size) ? size : app.size
  }

  /** Returns whether the phone's own installer has taken over. What the phone tells may be off; only what can be is told on. */
  install = async (app: AppPackage, onProgress: (progress: InstallProgress) => void): Promise<boolean> => {
    const tell = (progress: InstallProgress) => {
      if (progress === 'merging') return onProgress(progress)
      const { received, total } = progress
      const isTotal = total !== null && total > 0 && isWithin(total, app.size) && received <= total
      if (isWithin(received, app.size)) onProgress({ received, total: isTotal ? total : null })
    }
    return (await this.installer?.install(app, tell).catch(log('应用内安装失败'))) ?? false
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
