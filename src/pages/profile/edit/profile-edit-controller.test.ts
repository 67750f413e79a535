import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../../server/local-server'
import { testReader } from '../../../api/test-account'
import { openTestPage, signInTestReader, startTestDevice } from '../../../common/test-device'
import { navigator } from '../../../navigation/navigator'
import { presentRegion } from '../../../platform/device-place'
import { CropFrame } from './crop-place'
import { possibleDay } from './profile-date-picker-sheet'
import type { ProfileEditController } from './profile-edit-controller'

vi.mock('../../../platform/device-place', async (original) => ({
  ...(await original<object>()),
  presentRegion: vi.fn(),
}))
vi.spyOn(console, 'warn').mockImplementation(() => {})
const route = '/profile/profile-edit'
let server: LocalServer
let form: ProfileEditController

beforeEach(async () => {
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch, { [route]: () => import('./profile-edit-page') }))
  form = await openTestPage<ProfileEditController>(route)
  await vi.waitFor(() => expect(form.draft.displayName.value).not.toBe(''))
})

const account = () => server.state.accounts.byId(testReader.userId)!
const sent = () => server.log.filter(({ method }) => method === 'PATCH').length

it('keeps what is written while the profile is loaded anew, and drops an answer older than the save', async () => {
  server.next('/api/v1/auth/profile', { delayMs: 60 })
  const refreshed = form.refresh()
  form.draft.displayName.value = 'Wan'
  await refreshed
  expect(form.draft.displayName.value).toBe('Wan')
  server.next('/api/v1/auth/profile', { delayMs: 60 })
  const late = form.refresh()
  await form.save()
  await late
  expect([form.draft.displayName.value, account().displayName, form.hasChanges()]).toEqual(['Wan', 'Wan', false])
})

it('takes back nothing that another device has changed since this one kept the profile', async () => {
  const change = { status: 'pending_review', change_fields: ['bio'], requested_bio: 'From elsewhere #pending' } as const
  const request = { ...change, requested_display_name: '', requested_avatar_url: null, rejection_reason: '' }
  const former = server.state.profiles.of(account())
  server.state.profiles.set(account(), { ...former, region_code: 'FR', pending_change_request: request })
  server.next('/api/v1/auth/profile', { delayMs: 20 })
  navigator.back()
  const again = await openTestPage<ProfileEditController>(route)
  // More is about to follow.
  again.draft.displayName.value += ' '
  const begun = again.draft.displayName.value
  await vi.waitFor(() => expect(again.draft.bio.value).toBe(change.requested_bio))
  expect(again.draft.displayName.value).toBe(begun)
  again.draft.displayName.value = 'Wan'
  await again.save()
  expect(server.state.profiles.of(account())).toMatchObject({
    region_code: 'FR',
    pending_change_request: { requested_display_name: 'Wan', requested_bio: change.requested_bio },
  })
})

it('sends a name that is still being looked at again with a new bio', async () => {
  form.draft.displayName.value = 'Wan #pending'
  await form.save()
  expect([form.outcome.value, form.draft.displayName.value]).toEqual(['submitted', 'Wan #pending'])
  form.draft.bio.value = 'I read at night.'
  await form.save()
  expect(form.profile.value?.pendingChangeRequest).toMatchObject({
    requestedDisplayName: 'Wan #pending',
    requestedBio: 'I read at night.',
  })
})

it('says nothing is saved of words that were turned down, and leaves them to be changed', async () => {
  form.draft.displayName.value = 'Wan #rejected'
  await form.save()
  expect([form.outcome.value, form.draft.displayName.value, form.hasChanges()]).toEqual([null, 'Wan #rejected', true])
  expect(form.profile.value?.pendingChangeRequest?.status).toBe('rejected')
})

it.each([
  ['saved', {}, true],
  ['refused', { status: 422 }, false],
] as const)('lets who goes back while it is being saved go once it is: %s', async (_end, trouble, isGone) => {
  server.next('/api/v1/auth/profile', { delayMs: 20, ...trouble })
  form.draft.displayName.value = 'Wan'
  const saving = form.save()
  navigator.back()
  expect(form.isClosed).toBe(false)
  await saving
  expect([form.isClosed, form.draft.displayName.value]).toEqual([isGone, 'Wan'])
})

it('sends nothing without a name, nor what is too long', async () => {
  form.draft.displayName.value = '  '
  await form.save()
  form.draft.displayName.value = '🙂'.repeat(81)
  await form.save()
  expect([sent(), form.sending.words]).toEqual([0, expect.any(String)])
  form.draft.displayName.value = '🙂'.repeat(80)
  await form.save()
  expect(sent()).toBe(1)
})

it.each([
  [
    { year: 1890, month: 5, day: 10 },
    { year: 1900, month: 5, day: 10 },
  ],
  [
    { year: 2023, month: 2, day: 29 },
    { year: 2023, month: 2, day: 28 },
  ],
  [
    { year: 2024, month: 4, day: 31 },
    { year: 2024, month: 4, day: 30 },
  ],
])('turns to a day that exists', (day, possible) => expect(possibleDay(day, new Date(2026, 0, 1))).toEqual(possible))

it('always covers the square with the picture', () => {
  const frame = new CropFrame({ width: 1000, height: 500 }, 300)
  expect(frame.first).toEqual({ scale: 0.6, x: -150, y: 0 })
  const far = frame.moved(frame.first, { x: 0, y: 0 }, { x: 900, y: 400 }, 100)
  expect([far.scale, frame.settled(far)]).toEqual([2.4, { scale: 2.4, x: 0, y: 0 }])
  expect(frame.part(frame.first)).toEqual({ x: 250, y: 0, width: 500, height: 500 })
})

it('fills in where the reader is, unless they say so themselves meanwhile', async () => {
  vi.mocked(presentRegion).mockResolvedValue('JP')
  const { regionCode } = form.draft
  await form.useCurrentLocation()
  expect(regionCode.value).toBe('JP')
  const located = form.useCurrentLocation()
  regionCode.value = 'FR'
  await located
  expect(regionCode.value).toBe('FR')
  await form.save()
  const { timeZone } = new Intl.DateTimeFormat().resolvedOptions()
  expect(server.log.at(-1)?.body).toMatchObject({ region_code: 'FR', timezone: timeZone })
})
