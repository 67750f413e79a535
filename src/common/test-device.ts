// For unit tests: a reader's device with all its services, talking to a local server of their own.

import { vi } from 'vitest'
import { authApi } from '../api/auth/auth-api'
import { saveAuthTokenFrom } from '../api/auth/auth-token'
import { testReader } from '../api/test-account'
import { find, forgetAllServices, provide } from '../core/registry'
import { AccountFiles, accountFiles } from '../core/storage/account-files'
import { LocalStorageService, localStorageService } from '../core/storage/local-storage-service'
import { memoryDevice } from '../core/storage/memory-device'
import { navigator } from '../navigation/navigator'
import { PageController } from '../navigation/page-controller'
import { type ArgumentsOf, type PageFiles, pageModule, type RouteName } from '../navigation/route'
import { httpUtil } from '../net/http-util'
import { responseCache } from '../net/response-cache'
import { memoryResponseCache, testHttp } from '../net/test-http'
import { memoryFileStore } from '../platform/memory-file-store'
import { provideTexts } from '../text/provide-texts'

type Fetch = (request: Request) => Promise<Response>

/** A page that only has a name. */
export const blankPage = async () => ({
  default: pageModule({ page: () => null, controller: (_args: unknown) => new PageController() }),
})

/** A device that has just started for a guest, on the main page. It has the pages that the test opens. */
export async function startTestDevice(fetch: Fetch, pages: Partial<PageFiles> = {}): Promise<LocalStorageService> {
  forgetAllServices()
  await provideTexts('en')
  const storage = provide(localStorageService, await LocalStorageService.open(memoryDevice(), 'beta.test'))
  provide(accountFiles, new AccountFiles(memoryFileStore(), () => storage.userId))
  const session = {
    tokenProvider: () => storage.accessToken,
    sessionIdentityProvider: () => storage.sessionIdentity,
    userIdProvider: () => storage.userId,
    localeProvider: () => 'en',
    unpublishedContractsEnabled: true,
    responseCache: provide(responseCache, memoryResponseCache()),
  }
  provide(httpUtil, testHttp(fetch, session))
  const files: Partial<PageFiles> = { '/': blankPage, ...pages }
  navigator.configure({
    routes: Object.fromEntries(
      Object.keys(files).map((name) => [name, { guests: !name.startsWith('/profile/'), transition: 'none' }]),
    ),
    load: async (name) => files[name]!(),
    redirect: () => null,
    unknown: '/',
  })
  void navigator.replaceAll('/')
  return storage
}

/** Opens a page as it is once it shows, and returns its controller. */
export async function openTestPage<C extends PageController, Name extends RouteName = RouteName>(
  route: Name,
  ...args: ArgumentsOf<Name>
): Promise<C> {
  void navigator.push(route, ...args)
  const entry = navigator.top.peek()!
  while (!entry.controller) await new Promise((resolve) => setTimeout(resolve))
  entry.controller.markShown()
  return entry.controller as C
}

/** Signs in the reader whom every local server knows. */
export async function signInTestReader(storage: LocalStorageService): Promise<void> {
  const { email: identifier, password } = testReader
  saveAuthTokenFrom(storage, await find(authApi).login({ identifier, password }))
}

/** Lets all pauses pass at once that come up meanwhile. */
export async function inNoTime<T>(run: () => Promise<T>): Promise<T> {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  try {
    let isOver = false
    const end = run().finally(() => {
      isOver = true
    })
    while (!isOver) {
      await vi.advanceTimersByTimeAsync(500)
      await new Promise((resolve) => setImmediate(resolve))
    }
    return await end
  } finally {
    vi.useRealTimers()
  }
}
