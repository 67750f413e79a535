import { render } from 'preact'
import { expect, it } from 'vitest'
import { find, provide } from '../../core/registry'
import { LocalStorageService, localStorageService } from '../../core/storage/local-storage-service'
import { memoryDevice } from '../../core/storage/memory-device'
import { httpUtil } from '../../net/http-util'
import { testHttp } from '../../net/test-http'
import { i18nService } from '../../text/i18n-service'
import { SettingsVersionRow } from './settings-version-row'

it('shows the version with its build, and the build of the server', async () => {
  await find(i18nService).ensureInitialized('en')
  provide(localStorageService, await LocalStorageService.open(memoryDevice(), 'beta.test'))
  provide(
    httpUtil,
    testHttp(async () => Response.json({ revision: '0123456789abcdef' })),
  )
  const host = document.body.appendChild(document.createElement('div'))
  render(<SettingsVersionRow showsServer />, host)
  await expect.poll(() => host.textContent).toMatch(/\b01234567\D*\d+\.\d+\.\d+ \(\d+\)$/)
})
