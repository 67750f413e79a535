import { effect } from '@preact/signals'
import { render } from 'preact'
import { readerContentCache } from '../api/reader/reader-content-cache'
import { leavePagesOfFormerAccount } from '../common/guest/guest-navigation'
import { confirmLoss } from '../common/sending/confirm-loss'
import { appThemeModeService } from '../common/theme/app-theme-mode-service'
import { developerLog } from '../core/developer-log'
import { AppEnvironment, buildEnvironment } from '../core/environment'
import { find, provide } from '../core/registry'
import { SecureCredentialStorageException } from '../core/storage/credential-entry'
import { LocalStorageService } from '../core/storage/local-storage-service'
import { navigator } from '../navigation/navigator'
import { ApiClient } from '../net/api-client'
import { ClientRuntimeApi, clientRuntimeApi } from '../net/client-runtime-api'
import { HttpUtil, httpUtil } from '../net/http-util'
import { ResponseCache, responseCache } from '../net/response-cache'
import { askBeforeUnload, listenToLifecycle } from '../platform/app-lifecycle'
import { listenToBackPresses } from '../platform/back-press'
import { asFailure, ignoreFailure } from '../platform/failure'
import { openPlatformCache } from '../platform/key-value-store'
import { prepareLastingRequests } from '../platform/lasting-request'
import { keepAppOnDevice } from '../platform/newer-version'
import { type PackageInfo, readPackageInfo } from '../platform/package-info'
import { keepPhoneUpright } from '../platform/screen'
import { takeStartAddress } from '../platform/start-address'
import { i18nService, type VarnelI18nService } from '../text/i18n-service'
import { VarnelTypographyState } from '../ui/type/typography-state'
import { createAppHttp } from './app-http'
import { AppView } from './app-view'
import { keepPicturesPerAccount } from './picture-cache'
import { routeTable } from './route-table'
import { handleSessionExpired } from './session-expiry'
import { tabPages } from './shell/tab-page'
import { SplashBootGuard } from './splash/splash-boot-guard'
import { startTelemetry } from './telemetry/start-telemetry'

/**
 * From an empty page to the splash. Makes only what must listen from the start; every other service is declared beside
 * its class and made when first asked for. Runs again when the reader retries after the credential store failed.
 */
export async function startUp(): Promise<void> {
  const device = await readPackageInfo()
  AppEnvironment.validateBuild(buildEnvironment, device.packageName, device.platform)

  const i18n = find(i18nService)
  const storage = await openStorage(i18n)
  if (!storage) return
  await loadFirstTexts(i18n, i18n.initialLocaleTag(window.navigator.languages, storage.uiLocaleTag))
  i18n.persistLocaleTag = (tag) => storage.saveUiLocaleTag(tag)
  VarnelTypographyState.follow()
  find(appThemeModeService)

  await connect(device, storage, i18n)
  mount()
  prepareLastingRequests()
  setTimeout(() => void keepAppOnDevice(), soon)
  setTimeout(() => void import('./kept-requests').then((kept) => kept.followKeptRequests(), ignoreFailure), soon)
}

/** How long the first screen has the line to itself, in milliseconds. */
const soon = 5000

async function openStorage(i18n: VarnelI18nService): Promise<LocalStorageService | null> {
  try {
    return await LocalStorageService.ensureInitialized()
  } catch (thrown) {
    if (!(thrown instanceof SecureCredentialStorageException)) throw thrown
    developerLog('StartUp', 'The credentials cannot be kept here', thrown)
    await loadFirstTexts(i18n, i18n.initialLocaleTag(window.navigator.languages, null))
    VarnelTypographyState.follow()
    const { showCredentialStorageFailure } = await import('./splash/credential-storage-failure')
    const startSignedOut = async () => {
      await LocalStorageService.abandonSession().catch(ignoreFailure)
      await startUp()
    }
    const { isForbidden } = thrown
    showCredentialStorageFailure(root(), { isForbidden, onRetry: startUp, onStartSignedOut: startSignedOut })
    return null
  }
}

/** Between two attempts to fetch the first texts, in milliseconds. */
const pause = 1000

/**
 * In a browser the texts come over the network. Without them the app cannot even say what is missing, so it goes on
 * trying.
 */
async function loadFirstTexts(i18n: VarnelI18nService, tag: string): Promise<void> {
  try {
    await i18n.ensureInitialized(tag)
  } catch (thrown) {
    developerLog('StartUp', 'The texts are not there yet', asFailure(thrown))
    await new Promise((resolve) => setTimeout(resolve, pause))
    await loadFirstTexts(i18n, tag)
  }
}

async function connect(device: PackageInfo, storage: LocalStorageService, i18n: VarnelI18nService): Promise<void> {
  const baseHeaders = {
    'X-App-Channel': buildEnvironment.channel,
    'X-App-Version': device.version,
    'X-App-Build': device.buildNumber,
    'X-App-Platform': device.platform,
  }
  const storageNamespace = AppEnvironment.storageNamespace(buildEnvironment)
  const plainHttp = new HttpUtil(baseHeaders, { baseUrl: AppEnvironment.source(buildEnvironment) })
  const runtimeApi = provide(
    clientRuntimeApi,
    new ClientRuntimeApi(plainHttp, { channel: buildEnvironment.channel, storageNamespace }),
  )
  const cache = provide(
    responseCache,
    new ResponseCache(await openPlatformCache(`varnel_response_cache.${storageNamespace}`)),
  )
  cache.evictExpired()
  clearOnLanguageChange(cache, i18n)

  provide(httpUtil, createAppHttp({ baseHeaders, storage, i18n, responseCache: cache, runtimeApi }))
  ApiClient.sessionExpiredHandler = () => handleSessionExpired(storage)
  await startTelemetry(storageNamespace)
  // What the server offers may have changed while the app was in the background. It is asked again on return, not on
  // leaving: what is sent while the app closes can't wait for another answer first.
  listenToLifecycle({ resumed: () => runtimeApi.invalidate() })
  keepPicturesPerAccount(storage, storageNamespace)
  // Later, since this is called in the middle of reading the stored credentials, perhaps for a request.
  storage.onAccountChangedElsewhere = () => setTimeout(leavePagesOfFormerAccount)
}

/** What was said in one language must not be shown in another. */
function clearOnLanguageChange(cache: ResponseCache, i18n: VarnelI18nService): void {
  let isFirst = true
  effect(() => {
    i18n.localeRevision.value
    i18n.contentLocaleRevision.value
    if (!isFirst) {
      cache.clear()
      find(readerContentCache).clear()
    }
    isFirst = false
  })
}

function mount(): void {
  SplashBootGuard.bootCompleted = false
  SplashBootGuard.startAddress ??= takeStartAddress()
  navigator.configure({ routes: routeTable, redirect: SplashBootGuard.redirect, unknown: '/splash', confirmLoss })
  keepPhoneUpright()
  askBeforeUnload(navigator.hasChanges)
  listenToBackPresses(() => navigator.back())
  void navigator.push('/splash')
  // While the splash asks the server, what most likely follows it is on its way.
  navigator.prepare('/')
  tabPages.home.prepare()
  render(<AppView />, root())
}

const root = () => document.getElementById('app')!
