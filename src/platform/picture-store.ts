import { Failure } from './failure'
import { carriedAddress } from './http-address'

export class PictureFailure extends Failure {}

/** Makes room on a full device: the copies of all accounts go, since they can be had again. */
export async function forgetPictures(): Promise<void> {
  for (const name of await caches.keys()) if (name.startsWith('varnel_images')) await caches.delete(name)
}

/** About as many covers and faces as a reader comes across in a month. */
const capacity = 600
/** After so many in a row it isn't the line. */
const patience = 3

/**
 * Copies of pictures from the network, under a name of their own. The browser loads and shows pictures by itself; the
 * copies stand in when there is no network, and give the bytes to those who need them.
 */
export class PictureStore {
  private readonly seen = new Set<string>()
  /** How often in a row a server's pictures could not be read: some show them, but let no page read them. */
  private readonly refusals = new Map<string, number>()

  constructor(private readonly name: string) {}

  async find(address: string): Promise<Blob | null> {
    const copy = await (await this.open())?.match(address)
    return copy ? copy.blob() : null
  }

  /** The copy, or else the server's picture, of which a copy stays. */
  async load(address: string): Promise<Blob> {
    const copy = await this.find(address)
    if (copy) return copy
    const response = await this.fetch(address)
    const cache = await this.open()
    if (cache) await put(cache, address, response.clone())
    return response.blob()
  }

  /** Makes sure of a copy of a picture that has just been shown; the browser still has it at hand. */
  async keep(address: string): Promise<void> {
    const { origin } = new URL(address, location.href)
    const refusals = this.refusals.get(origin) ?? 0
    if (this.seen.has(address) || refusals >= patience) return
    this.seen.add(address)
    const cache = await this.open()
    if (!cache || (await cache.match(address))) return
    const response = await this.fetch(address).catch(() => null)
    this.refusals.set(origin, response ? 0 : refusals + 1)
    if (response) await put(cache, address, response)
    else this.seen.delete(address)
  }

  private async fetch(address: string): Promise<Response> {
    const request = fetch(carriedAddress(address), { credentials: 'omit', cache: 'force-cache' })
    const response = await request.catch((cause) => {
      throw new PictureFailure('A picture could not be read', { cause })
    })
    if (!response.ok) throw new PictureFailure(`A picture answered ${response.status}`)
    return response
  }

  /** Nothing where the browser keeps no files for this page, as in some private windows. */
  private open(): Promise<Cache | null> {
    return 'caches' in globalThis ? caches.open(this.name).catch(() => null) : Promise.resolve(null)
  }
}

/** A device without space costs the copy, nothing else. */
async function put(cache: Cache, address: string, response: Response): Promise<void> {
  await cache.put(address, response).catch(() => {})
  const addresses = await cache.keys()
  for (const oldest of addresses.slice(0, Math.max(0, addresses.length - capacity))) await cache.delete(oldest)
}
