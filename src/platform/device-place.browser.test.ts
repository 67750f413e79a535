import { afterEach, expect, it, vi } from 'vitest'
import { presentRegion } from './device-place'

afterEach(() => void vi.restoreAllMocks())

function useDevice(answer: readonly [latitude: number, longitude: number] | number, leave = 'prompt', home = 'en-GB') {
  vi.spyOn(navigator, 'languages', 'get').mockReturnValue([home])
  vi.spyOn(navigator.permissions, 'query').mockResolvedValue({ state: leave } as PermissionStatus)
  return vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((succeed, fail) => {
    if (typeof answer === 'number') return fail?.({ code: answer } as GeolocationPositionError)
    const [latitude, longitude] = answer
    succeed({ coords: { latitude, longitude } } as GeolocationPosition)
  })
}

it.each([
  ['Kyoto', [35.01, 135.77], 'JP'],
  ['Hong Kong', [22.32, 114.17], 'HK'],
  ['San Juan', [18.4, -66.1], 'PR'],
  ['a ship at sea', [30, -40], 'GB'],
] as const)('tells the region of %s', async (_, position, region) => {
  useDevice(position)
  expect(await presentRegion()).toBe(region)
})

it.each([
  ['the reader says no', 1, 'prompt', 'permissionDenied'],
  ['the device tells nobody', 1, 'granted', 'serviceDisabled'],
  ['there is no signal', 2, 'granted', 'unavailable'],
  ['it takes too long', 3, 'prompt', 'unavailable'],
])('says what is in the way when %s', async (_, code, leave, trouble) => {
  useDevice(code, leave)
  await expect(presentRegion()).rejects.toMatchObject({ trouble })
})

it('does not ask who has refused once for all', async () => {
  const ask = useDevice([35, 135], 'denied')
  await expect(presentRegion()).rejects.toMatchObject({ trouble: 'permissionDeniedForever' })
  expect(ask).not.toHaveBeenCalled()
})
