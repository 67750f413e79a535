import { appAddress } from './app-address'
import { Failure } from './failure'

export class AssetFailure extends Failure {}

/** A text file that ships with the app, by its path in `public/`. */
export async function loadTextAsset(path: string): Promise<string> {
  // Revalidated each time: a catalogue kept from an earlier version would lack the texts of this one.
  const response = await fetch(appAddress(path), { cache: 'no-cache' }).catch((cause) => {
    throw new AssetFailure(`${path} could not be loaded`, { cause })
  })
  if (!response.ok) throw new AssetFailure(`${path} answered ${response.status}`)
  return response.text()
}
