/*
 * Plays the first minutes of a new account through the real controller, against a local server and
 * a storage made anew for each test. A test opens the page, waits for the language, confirms one
 * and then looks at the requests in the server's log, the pages of the navigator and the mark in
 * the storage. Trouble is ordered from the server beforehand, to show that the reader gets on in
 * spite of it.
 */
import { readFile } from 'node:fs/promises'
import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { blankPage, inNoTime, openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { find } from '../../core/registry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { destination } from '../../navigation/route'
import { Failure } from '../../platform/failure'
import { loadTextAsset } from '../../platform/text-asset'
import { i18nService } from '../../text/i18n-service'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { OnboardingController } from './onboarding-controller'
import * as onboarding from './onboarding-page'

vi.mock('../../platform/haptics')
vi.mock('../../platform/text-asset')
vi.spyOn(console, 'warn').mockImplementation(() => {})
const interestsPath = '/api/v1/reader/onboarding/interests'
let server: LocalServer
let storage: LocalStorageService

beforeEach(async () => {
  // The mocked module has no files to give, so the real ones are read from `public`. Setting this
  // before each test also undoes the rejection that the last one puts in its place.
  vi.mocked(loadTextAsset).mockImplementation((path) => readFile(`public/${path}`, 'utf8'))
  server = createLocalServer()
  storage = await startTestDevice(server.fetch, { '/onboarding': async () => onboarding, '/explore': blankPage })
  await signInTestReader(storage)
  storage.setOnboardingPending(true)
})

const isHome = () => navigator.currentRoute === '/'
const sentChoices = () => server.log.filter(({ method, path }) => method === 'PUT' && path === interestsPath)

async function open(redirect?: AuthLoginRedirect) {
  const controller = await openTestPage<OnboardingController>('/onboarding', redirect)
  // `confirmLanguage` does nothing in another phase, so a test that confirmed earlier would wait
  // for effects that never come.
  await vi.waitFor(() => expect(controller.phase.value).toBe('language'), { interval: 1 })
  return controller
}

/** Turns the wheel to a language; returns what the button does. */
function choice({ phone, confirmLanguage }: OnboardingController, code: string) {
  // The phone is set before the phase becomes `language`, so it is there after `open`.
  const { wheel, text } = phone.value!
  wheel.jumpTo(text.langs.findIndex((lang) => lang.code === code))
  return confirmLanguage
}

async function chooseLanguage(controller: OnboardingController, code: string) {
  const confirm = choice(controller, code)
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const confirmed = confirm()
  // Covers both pauses of `confirmLanguage`, 300 and 620 milliseconds, without waiting for them.
  await vi.advanceTimersByTimeAsync(1000)
  vi.useRealTimers()
  await confirmed
}

it('gives the account its language and its interests, once, and leads on', async () => {
  const controller = await open(new AuthLoginRedirect(destination('/explore')))
  await chooseLanguage(controller, 'zh-Hant')
  expect(find(i18nService).localeTag.value).toBe('zh-Hant')
  const interests = controller.interests.value!
  const keys = [...interests.offer.keys]
  // Goes through all keys on purpose: those past the limit must be turned away, which leaves the
  // first ones in their order.
  for (const key of keys) interests.toggle(key)
  expect([...interests.selected.value]).toEqual(keys.slice(0, interests.offer.maxSelections))
  interests.toggle(keys[0]!)
  // The second call finds `isSubmitting` already true, since `submit` sets it before it first
  // waits, and returns without a request.
  await Promise.all([controller.submitInterests(), controller.submitInterests()])
  expect(sentChoices()).toHaveLength(1)
  expect(navigator.pages.map(({ name }) => name)).toEqual(['/', '/explore'])
  expect(storage.onboardingPending).toBe(false)
})

it('sends what is still offered when the likes have changed meanwhile', async () => {
  const controller = await open()
  await chooseLanguage(controller, 'en')
  const interests = controller.interests.value!
  const [first] = interests.offer.keys
  interests.toggle(first!)
  // `toggle` takes a key unseen, so this one stands for an interest that the fresh offer no longer
  // holds.
  interests.toggle('gone')
  server.next(interestsPath, { status: 409, code: 'onboarding_revision_conflict' })
  await controller.submitInterests()
  expect(sentChoices().at(-1)?.body).toMatchObject({ keys: [first] })
  // The refused request and the one after it differ in revision and keys, so each must carry its
  // own idempotency key.
  expect(new Set(sentChoices().map(({ headers }) => headers['idempotency-key'])).size).toBe(2)
})

it.each([
  ['refused', { status: 422 }, 'Couldn’t save your language. You can set it later in Settings.'],
  ['not answered', { drop: 'answer' }, 'We’re not sure your language was saved. You can set it later in Settings.'],
] as const)('says of a language that was %s what is known', async (_end, trouble, words) => {
  const toasts = vi.spyOn(VarnelToast, 'show')
  // Lasts for every request to the profile, so that no further try can succeed.
  server.next('/api/v1/auth/profile', { ...trouble, times: 'always' })
  await inNoTime(choice(await open(), 'zh-Hant'))
  expect(toasts).toHaveBeenCalledWith(words)
})

it('lets the reader in without a network', async () => {
  // Without a catalog no language is written, and the interests end in null, so `confirmLanguage`
  // goes straight to `enterHome`, which clears the mark.
  server.next('/api', { drop: 'request', times: 'always' })
  await inNoTime(choice(await open(), 'ja'))
  expect([isHome(), storage.onboardingPending]).toEqual([true, false])
})

it('lets the reader in without languages to choose from, and offers them at the next start', async () => {
  vi.mocked(loadTextAsset).mockRejectedValue(new Failure('gone'))
  // Opened without `open`, which would wait for a language phase that isn't reached here.
  await openTestPage('/onboarding')
  await vi.waitFor(() => expect(isHome()).toBe(true), { interval: 1 })
  // `start` ends in `leave` rather than `enterHome`, and so the mark stays.
  expect(storage.onboardingPending).toBe(true)
})
