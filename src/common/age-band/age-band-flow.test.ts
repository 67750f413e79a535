import { beforeEach, describe, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { AgeBandStatus } from '../../api/auth/age-band'
import { authApi } from '../../api/auth/auth-api'
import { testReader } from '../../api/test-account'
import { find } from '../../core/registry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { blankPage, inNoTime, signInTestReader, startTestDevice } from '../test-device'
import { ageBandFlow } from './age-band-flow'

const { teen, adult, under16 } = AgeBandStatus
const declared = (status: AgeBandStatus) => ({ status, guardianConsentDeclared: false })
const toast = vi.spyOn(VarnelToast, 'show').mockImplementation(() => {})
let server: LocalServer
let storage: LocalStorageService

beforeEach(async () => {
  toast.mockClear()
  server = createLocalServer()
  storage = await startTestDevice(server.fetch, { '/profile/settings/privacy': blankPage })
  await signInTestReader(storage)
})

/** The server is not sure how old the reader is. */
function setAge(status: string, source: string | null, allowed: readonly string[] = []) {
  const ageBand = { status, source, question_pending: status === 'unknown', self_change_allowed_to: allowed }
  server.state.accounts.change(testReader.userId, { ageBand })
}

const readAgeBand = async () => (await find(authApi).me().ask()).ageBand
const isSheetOpen = () => navigator.top.peek()?.kind === 'sheet'

/** Waits for the next sheet and closes it with that answer. */
async function answerSheet(answer?: unknown) {
  await vi.waitFor(() => expect(isSheetOpen()).toBe(true), { interval: 1 })
  navigator.pop(answer)
}

describe('the question for the age', () => {
  it('waits a week at cold starts when it was put off, but not at a sign-in', async () => {
    setAge('unknown', null)
    const ageBand = await readAgeBand()
    const flow = find(ageBandFlow)
    const asked = flow.askIfPending(ageBand, { coldStart: true })
    await answerSheet()
    expect(await asked).toBe('later')
    expect(await flow.askIfPending(ageBand, { coldStart: true })).toBeNull()
    const askedAgain = flow.askIfPending(ageBand)
    await answerSheet(declared(adult))
    expect(await askedAgain).toBe('answered')
    expect((await readAgeBand())?.status).toBe(adult)
  })

  it('does not come back at a start without a network once it was answered', async () => {
    setAge('unknown', null)
    await readAgeBand()
    await find(authApi).updateAgeBand(declared(adult))
    server.next('/api/v1/auth/me', { drop: 'request', times: 'always' })
    const ask = vi.spyOn(find(ageBandFlow), 'ask').mockResolvedValue('later')
    await inNoTime(() => find(ageBandFlow).afterColdStart())
    expect(ask).not.toHaveBeenCalled()
  })

  it('ends the session of a reader who is too young', async () => {
    void navigator.push('/profile/settings/privacy')
    const asked = find(ageBandFlow).ask({ mode: 'change' })
    await answerSheet(declared(under16))
    await answerSheet()
    expect(await asked).toBe('restricted')
    expect([storage.hasStoredSession, navigator.currentRoute]).toEqual([false, '/'])
  })

  it('is not answered for somebody who signed out meanwhile', async () => {
    const asked = find(ageBandFlow).ask()
    storage.clearAuthToken()
    await answerSheet(declared(adult))
    expect(await asked).toBe('later')
    expect(server.log.some(({ path }) => path === '/api/v1/auth/age-band')).toBe(false)
  })

  it('says why an answer was not taken, and can be asked again', async () => {
    const flow = find(ageBandFlow)
    const asked = flow.ask()
    await answerSheet(declared(teen))
    expect([await asked, toast.mock.calls]).toEqual(['failed', [['Your parent or guardian has to agree']]])
    void flow.ask()
    await answerSheet()
  })
})

describe('the notice about recommendations', () => {
  it('is shown once, also when it was only dismissed', async () => {
    const ageBand = await readAgeBand()
    const shown = find(ageBandFlow).showNoticeIfPending(ageBand)
    await answerSheet()
    await shown
    await find(ageBandFlow).showNoticeIfPending(ageBand)
    expect(isSheetOpen()).toBe(false)
  })

  it('turns recommendations on once it was agreed to', async () => {
    const enabled = find(ageBandFlow).enableAfterNotice()
    await answerSheet(true)
    expect(await enabled).toMatchObject({ personalizationEnabled: true, personalizationBlockedReason: null })
  })
})

describe('coins', () => {
  it('are for readers who said themselves that they are adults', async () => {
    const flow = find(ageBandFlow)
    expect(await flow.confirmAdultForCoins()).toBe(true)
    setAge(adult, 'pilot_presumed', [adult])
    expect(await flow.confirmAdultForCoins({ prompt: false })).toBe(false)
    const confirmed = flow.confirmAdultForCoins()
    await answerSheet(declared(adult))
    expect(await confirmed).toBe(true)
  })

  it('are refused to who cannot become an adult here', async () => {
    setAge(teen, 'self_declared', [under16])
    expect(await find(ageBandFlow).confirmAdultForCoins()).toBe(false)
    expect([toast.mock.calls.length, isSheetOpen()]).toEqual([1, false])
  })
})
