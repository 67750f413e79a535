import { effect } from '@preact/signals'
import { render } from 'preact'
import { bringFirstWords } from '../api/home/first-words'
import { readerContentCache } from '../api/reader/reader-content-cache'
import { applicationTab, hasFirstWords } from '../common/application-tab'
import { leavePagesOfFormerAccount } from '../common/guest/guest-navigation'
import { confirmLoss } from '../common/sending/confirm-loss'
import { appThemeModeService } from '../common/theme/app-theme-mode-service'
import { developerLog } from '../core/developer-log'
import { AppEnvironment, buildEnvironment } from '../core/environment'
import { until } from '../core/on-change'
import { find, provide } from '../core/registry'
import { SecureCredentialStorageException } from '../core/storage/credential-entry'
import { LocalStorageService } from '../core/storage/local-storage-service'
import { storageNamespace } from '../core/storage/storage-namespace'
import { isNearlyOver } from '../core/usable-auth-token'
import { navigator } from '../navigation/navigator'
import { destination } from '../navigation/route'
import { ApiClient } from '../net/api-client'
import { ClientRuntimeApi, clientRuntimeApi } from '../net/client-runtime-api'
import { HttpUtil, httpUtil } from '../net/http-util'
import { ResponseCache, responseCache } from '../net/response-cache'
import { askBeforeUnload, listenToLifecycle } from '../platform/app-lifecycle'
import { listenToBackPresses } from '../platform/back-press'
import { asFailure, ignoreFailure } from '../platform/failure'
import { openPlatformCache } from '../platform/key-value-store'
import { prepareLastingRequests } from '../platform/lasting-request'
import { cameSlowly, keepAppOnDevice } from '../platform/newer-version'
import { keepPhoneUpright } from '../platform/screen'
import { takeStartAddress } from '../platform/start-address'
import { within } from '../platform/within'
import { lookAtClock } from '../text/format'
import { i18nService, type VarnelI18nService } from '../text/i18n-service'
import { VarnelWebDeferredFonts } from '../ui/type/deferred-fonts'
import { VarnelTypographyState } from '../ui/type/typography-state'
import { createAppHttp } from './app-http'
import { AppView } from './app-view'
import { bringHome } from './bring-home'
import { loadPage } from './load-page'
import { keepPicturesPerAccount } from './picture-cache'
import { routeTable } from './route-table'
import { handleSessionExpired } from './session-expiry'
import { endFirstPicture, prepareNextPicture } from './splash/first-picture'
import { SplashBootGuard } from './splash/splash-boot-guard'
import { startPlace } from './splash/start-place'
import { startTelemetry } from './telemetry/start-telemetry'
import { type AskedServer, askWhichServer } from './which-server'

/**
 * From an empty page to the splash. Makes only what must listen from the start; every other service is declared beside
 * its class and made when first asked for. Runs again when the reader retries after the credential store failed.
 *
 * On a slow line each wait counts: whatever can be asked for is on its way before the texts are there.
 */
export async function startUp(asked?: AskedServer): Promise<void> {
  const server = asked ?? (await askWhichServer())
  const runtimeApi = verifyServer(server)
  plan()
  const isLineSlow = cameSlowly()
  if (isLineSlow) VarnelWebDeferredFonts.holdUntil(firstWords())

  const i18n = find(i18nService)
  const storage = await openStorage(i18n)
  if (!storage) return
  const texts = loadFirstTexts(i18n, i18n.initialLocaleTag(window.navigator.languages, storage.uiLocaleTag))
  i18n.persistLocaleTag = (tag) => storage.saveUiLocaleTag(tag)
  // Where a start leads into a book, further typefaces come before its text. On a slow line they would hold it up.
  VarnelTypographyState.follow(isLineSlow ? until(() => hasFirstWords.value) : firstWords())
  find(appThemeModeService)

  const cache = await connect({ server, storage, i18n, runtimeApi })
  bringFirstPage(storage)
  await texts
  clearOnLanguageChange(cache, i18n)
  mount()
  prepareNextPicture(storage)
  prepareLastingRequests()
  setTimeout(() => void keepAppOnDevice(), soon)
  setTimeout(() => void import('./kept-requests').then((kept) => kept.followAccount(), ignoreFailure), soon)
}

const root = () => document.getElementById('app')!

/** How long the first screen has the line to itself, in milliseconds. */
const soon = 5000

function verifyServer({ headers, transport }: AskedServer): ClientRuntimeApi {
  const plainHttp = new HttpUtil(headers, { baseUrl: AppEnvironment.source(buildEnvironment), transport })
  const environment = {
    channel: buildEnvironment.channel,
    storageNamespace: storageNamespace(),
  }
  const runtimeApi = provide(clientRuntimeApi, new ClientRuntimeApi(plainHttp, environment))
  // The splash asks again, and tells what is wrong.
  runtimeApi.verify().catch(ignoreFailure)
  return runtimeApi
}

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
    endFirstPicture()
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

/** Words that have not come by then, in milliseconds, may never do. */
const longestHold = 10_000

/** Ends when the first screen leaves the line to the letters that it is to be set in. */
function firstWords(): Promise<unknown> {
  const isElsewhere = () =>
    applicationTab.value !== 'home' || !['/', '/splash'].includes(navigator.topPage.value?.name ?? '/')
  const areThere = until(() => hasFirstWords.value || isElsewhere())
  return within(longestHold, areThere)
}

interface Connection {
  readonly server: AskedServer
  readonly storage: LocalStorageService
  readonly i18n: VarnelI18nService
  readonly runtimeApi: ClientRuntimeApi
}

async function connect({ server, storage, i18n, runtimeApi }: Connection): Promise<ResponseCache> {
  const namespace = runtimeApi.environment.storageNamespace
  const cache = provide(responseCache, new ResponseCache(await openPlatformCache(`varnel_response_cache.${namespace}`)))
  cache.evictExpired()

  provide(httpUtil, createAppHttp({ baseHeaders: server.headers, storage, i18n, responseCache: cache, runtimeApi }))
  ApiClient.sessionExpiredHandler = () => handleSessionExpired(storage)
  await startTelemetry(namespace)
  // What the server offers may have changed while the app was in the background. It is asked again on return, not on
  // leaving: what is sent while the app closes can't wait for another answer first.
  listenToLifecycle({ resumed: () => runtimeApi.invalidate() })
  listenToLifecycle({ resumed: lookAtClock })
  keepPicturesPerAccount(storage, namespace)
  // Later, since this is called in the middle of reading the stored credentials, perhaps for a request.
  storage.onAccountChangedElsewhere = () => setTimeout(leavePagesOfFormerAccount)
  return cache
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

function plan(): void {
  SplashBootGuard.bootCompleted = false
  SplashBootGuard.startAddress ??= takeStartAddress()
  const { redirect } = SplashBootGuard
  navigator.configure({ routes: routeTable, load: loadPage, redirect, unknown: '/splash', confirmLoss })
}

/** The page that the splash will most likely lead to, with what it shows first. */
function bringFirstPage(storage: LocalStorageService): void {
  const place = storage.onboardingPending ? destination('/onboarding') : startPlace(storage)
  if (place) {
    navigator.prepare(place.name)
    return
  }
  bringHome()
  const isSignedIn = storage.hasUsableAuthToken && !isNearlyOver(storage.authExpiresAt)
  // Who needs new tokens gets them from the splash first.
  if (isSignedIn || !storage.hasStoredSession) prepareFirstWords().catch(ignoreFailure)
}

async function prepareFirstWords(): Promise<void> {
  const kept = await bringFirstWords(find(httpUtil), find(readerContentCache))
  const { tag } = VarnelTypographyState.locale.peek()
  if (kept) await VarnelWebDeferredFonts.ensureForLocaleTag(tag, kept)
}

function mount(): void {
  keepPhoneUpright()
  askBeforeUnload(navigator.hasChanges)
  listenToBackPresses(() => navigator.back())
  void navigator.push('/splash')
  render(<AppView />, root())
}
