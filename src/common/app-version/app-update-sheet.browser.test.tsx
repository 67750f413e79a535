import { render } from 'preact'
import { expect, it, vi } from 'vitest'
import { AppUpdateInfo } from '../../api/client/app-update-api'
import { find, provide } from '../../core/registry'
import { LocalStorageService, localStorageService } from '../../core/storage/local-storage-service'
import { memoryDevice } from '../../core/storage/memory-device'
import { navigator } from '../../navigation/navigator'
import { NavigatorView } from '../../navigation/navigator-view'
import { httpUtil } from '../../net/http-util'
import { testHttp } from '../../net/test-http'
import type { InstallProgress } from '../../platform/app-installer'
import { i18nService } from '../../text/i18n-service'
import { AppUpdateService, appUpdateService } from './app-update-service'
import { AppUpdateSheet } from './app-update-sheet'

const mebibyte = 1024 ** 2

it('tells how far a phone has come, and lets nobody away before that is done', async () => {
  vi.stubEnv('VITE_RELEASE_HOST', 'releases.example')
  await find(i18nService).ensureInitialized('en')
  provide(localStorageService, await LocalStorageService.open(memoryDevice(), 'beta.test'))
  provide(
    httpUtil,
    testHttp(async () => Response.json({})),
  )
  let tell!: (progress: InstallProgress) => void
  let end!: (isTakenOver: boolean) => void
  const install = (_: unknown, onProgress: typeof tell) => {
    tell = onProgress
    return new Promise<boolean>((resolve) => {
      end = resolve
    })
  }
  const installer = { downloadSize: async () => 3 * mebibyte, install }
  provide(appUpdateService, new AppUpdateService(undefined, undefined, installer))
  const url = `https://releases.example/download/test/${'0f'.repeat(16)}/varnel-test-rain-120-0123abcd.apk`
  const file = { url, action: 'download_apk', sha256: 'a'.repeat(64), file_size_bytes: 9 * mebibyte }

  const host = document.body.appendChild(document.createElement('div'))
  render(<NavigatorView navigator={navigator} failed={() => null} />, host)
  void navigator.show({ kind: 'sheet', name: 'below', view: () => null })
  void AppUpdateSheet.show(AppUpdateInfo({ update_available: true, version_name: '1.2', ...file }))
  await expect.poll(() => host.textContent).toContain('Size 3.0 MB')
  const button = host.querySelector<HTMLElement>('[data-key="app-update-open"]')!
  button.click()
  await expect.poll(() => host.textContent).toContain('Getting the update ready')
  tell({ received: 1.5 * mebibyte, total: 3 * mebibyte })
  await expect.poll(() => host.textContent).toContain('50% downloaded (1.5 of 3.0 MB)')
  // A phone that has lost count.
  tell({ received: -1, total: null })
  navigator.back()
  expect([host.textContent?.includes('50%'), navigator.top.peek()?.name]).toEqual([true, ''])
  end(false)
  await expect.poll(() => host.textContent).toContain('The update didn’t finish')
  navigator.back()
  expect(navigator.top.peek()?.name).toBe('below')
})
