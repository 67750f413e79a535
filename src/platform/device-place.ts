import { deviceRegion } from './device-region'
import { Failure } from './failure'
import { within } from './within'

/** What keeps the device from saying where it is: the reader, now or once for all, its own switch, or something else. */
export type PlaceTrouble = 'permissionDenied' | 'permissionDeniedForever' | 'serviceDisabled' | 'unavailable'

export class DevicePlaceFailure extends Failure {
  constructor(readonly trouble: PlaceTrouble) {
    super(trouble)
  }
}

/** How long the device may take, and then the map, in milliseconds. */
const patience = 15_000

/**
 * The region in which the device is, as in ISO 3166-1; its home where the map doesn't come, or shows no region. Asks the
 * reader for leave. The position stays on the device.
 */
export async function presentRegion(): Promise<string> {
  const leave = await navigator.permissions?.query({ name: 'geolocation' }).catch(() => null)
  if (leave?.state === 'denied') throw new DevicePlaceFailure('permissionDeniedForever')
  const map = import('@rapideditor/country-coder').catch(() => null)
  // Whoever has leave and is refused all the same has turned off the device's own switch.
  const position = await presentPosition(leave?.state === 'granted' ? 'serviceDisabled' : 'permissionDenied')
  const region = (await within(patience, map))?.iso1A2Code(position, { level: 'territory' }) ?? deviceRegion()
  if (!region) throw new DevicePlaceFailure('unavailable')
  return region
}

const presentPosition = (refused: PlaceTrouble) =>
  new Promise<[longitude: number, latitude: number]>((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => resolve([coords.longitude, coords.latitude]),
      ({ code }) => reject(new DevicePlaceFailure(code === 1 ? refused : 'unavailable')),
      { timeout: patience },
    )
  })
