import { appAddress } from './app-address'
import { Failure } from './failure'

export class AssetFailure extends Failure {}

/** In milliseconds, for some 50 KB over the slowest network. Until the first texts are there, the page is empty. */
const patience = 15_000

/** A text file that ships with the app, by its path in `public/`. */
export async function loadTextAsset(path: string): Promise<string> {
  const fail = (cause: unknown) => {
    throw new AssetFailure(`${path} could not be loaded`, { cause })
  }
  // Revalidated each time: a catalogue kept from an earlier version would lack the texts of this one.
  const request = fetch(appAddress(path), { cache: 'no-cache', signal: AbortSignal.timeout(patience) })
  const response = await request.catch(fail)
  if (!response.ok) throw new AssetFailure(`${path} answered ${response.status}`)
  return response.text().catch(fail)
}
