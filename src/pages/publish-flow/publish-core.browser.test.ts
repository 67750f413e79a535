import { expect, it } from 'vitest'
import { OpenDraft } from '../../common/authoring/open-draft'
import { provide } from '../../core/registry'
import { LocalStorageService, localStorageService } from '../../core/storage/local-storage-service'
import { memoryDevice } from '../../core/storage/memory-device'
import { PageController } from '../../navigation/page-controller'
import { httpUtil } from '../../net/http-util'
import { testHttp } from '../../net/test-http'
import { PublishCore } from './publish-core'

it('leaves the tab that has published a draft its way back when another one takes the draft over', async () => {
  provide(localStorageService, await LocalStorageService.open(memoryDevice(), 'test'))
  provide(
    httpUtil,
    testHttp(async () => new Response()),
  )
  const core = new PublishCore(new PageController(), undefined)
  const other = new OpenDraft(core.draft.id)
  await expect.poll(() => other.isHere.value).toBe(false)
  core.end('work-1')
  await other.takeOver(() => {})
  expect(core.draft.isHere.value).toBe(true)
})
