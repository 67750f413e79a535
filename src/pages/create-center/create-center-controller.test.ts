import { expect, it, vi } from 'vitest'
import { createLocalServer } from '../../../server/local-server'
import { testReader } from '../../api/test-account'
import { applicationTab } from '../../common/application-tab'
import { blankPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { navigator } from '../../navigation/navigator'
import { CreateCenterController } from './create-center-controller'

const app = vi.hoisted(() => ({ comeBack: () => {} }))
vi.mock('../../platform/app-lifecycle', () => ({
  listenToLifecycle({ resumed }: { readonly resumed?: () => void }) {
    if (resumed) app.comeBack = resumed
    return () => {}
  },
}))

it.each([
  [
    'the tab',
    () => {
      applicationTab.value = 'home'
      applicationTab.value = 'createCenter'
    },
  ],
  ['the app', () => app.comeBack()],
  [
    'the page below',
    ({ openDraftBox }: CreateCenterController) => {
      void openDraftBox()
      navigator.back()
    },
  ],
])('has a work no more that was deleted elsewhere once its author comes back to %s', async (_, comeBack) => {
  const server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch, { '/create-center/drafts': blankPage }))
  applicationTab.value = 'createCenter'
  const center = new CreateCenterController()
  const ids = () => center.works.items.value.map(({ workId }) => workId)
  await vi.waitFor(() => expect(ids()).not.toEqual([]))
  const [deleted, ...others] = ids()
  const { accounts, manuscripts } = server.state
  manuscripts.remove(manuscripts.required(accounts.byId(testReader.userId)!, deleted!))
  comeBack(center)
  await vi.waitFor(() => expect(ids()).toEqual(others))
})
