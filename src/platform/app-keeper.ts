// A service worker: it keeps the whole app on the device, so that it opens without a network. `newer-version.ts` says how
// one version follows another. The worker for tokens is another one: that one takes over at once, this one never does.

/** What the app consists of, faces and pictures apart: paths, each with a digest unless its name has one. The build's word. */
declare const keptFiles: readonly (readonly [path: string, digest: string])[]

/** What a service worker knows beyond a page, as far as it matters here. */
interface Surroundings {
  readonly registration: { readonly scope: string }
  readonly clients: { claim(): Promise<void> }
  skipWaiting(): Promise<void>
}
interface LastingEvent extends Event {
  waitUntil(work: Promise<unknown>): void
}
interface FetchEvent extends LastingEvent {
  readonly request: Request
  respondWith(answer: Promise<Response>): void
}
interface TaskEvent extends LastingEvent {
  readonly data: AppKeeperTask
  readonly source: { postMessage(word: 'ready'): void }
}

/** What a page tells a worker: to take its former one's place, or which files it had before there was one. */
export type AppKeeperTask = 'take over' | { readonly seen: readonly string[] }

const surroundings = globalThis as unknown as Surroundings
const { scope } = surroundings.registration
const [appFiles, seenFiles] = ['varnel_app_files', 'varnel_seen_files']
/** Faces come in some 500 small files, of which a reader meets a few dozen. */
const mostSeen = 400

const addressOf = (path: string) => new URL(path, scope).href
/** Versions lie beside each other: what a name doesn't tell apart, its digest does. */
const placeOf = ([path, digest]: (typeof keptFiles)[number]) => addressOf(digest ? `${path}?${digest}` : path)
const places = new Map(keptFiles.map((file) => [addressOf(file[0]), placeOf(file)]))
const page = addressOf('')
/** Of the texts, only those are kept that the reader's language needs. */
const isCatalogue = (address: string) => address.startsWith(addressOf('assets/i18n/'))

addEventListener('install', (event) => (event as LastingEvent).waitUntil(fetchVersion()))
addEventListener('activate', (event) => (event as LastingEvent).waitUntil(takePlace()))
addEventListener('fetch', (event) => answer(event as FetchEvent))
addEventListener('message', (event) => {
  const told = event as unknown as TaskEvent
  told.waitUntil(told.data === 'take over' ? takeOver(told.source) : keepSeen(told.data.seen))
})

/** Fetches what the device lacks, a few files at a time. What has come stays, though the line breaks. */
async function fetchVersion(): Promise<void> {
  const cache = await caches.open(appFiles)
  const known = new Set((await cache.keys()).map(({ url }) => url.replace(/\?.*/, '')))
  const wanted = keptFiles.filter(([path]) => !isCatalogue(addressOf(path)) || known.has(addressOf(path)))
  const fetchNext = async (): Promise<void> => {
    const file = wanted.pop()
    if (!file) return
    const [path, digest] = file
    const isRight = async (answer: Response) => !digest || (await digestOf(answer.clone())) === digest
    // A file of another version may stand in for it.
    const kept = await cache.match(placeOf(file))
    if (kept && (await isRight(kept))) return fetchNext()
    const answer = await fetch(addressOf(path), { cache: digest ? 'reload' : 'default' })
    // While a newer version is being published, the server may mix the two.
    if (!answer.ok || !(await isRight(answer))) throw new Error(`${path} is not there`)
    await cache.put(placeOf(file), answer)
    return fetchNext()
  }
  await Promise.all(Array.from({ length: 6 }, fetchNext))
}

async function digestOf(answer: Response): Promise<string> {
  const bytes = new Uint8Array(await crypto.subtle.digest('SHA-256', await answer.arrayBuffer()))
  return [...bytes.slice(0, 8)].map((byte) => byte.toString(16).padStart(2, '0')).join('')
}

/** In milliseconds. With a debugger attached, Chromium never answers a page that is on its way while the former worker goes. */
const longEnoughForPage = 10_000

/** The browser lets the former worker answer until it has been idle, which may take minutes. */
async function takeOver(page: TaskEvent['source']): Promise<void> {
  try {
    await standIn()
    page.postMessage('ready')
    await new Promise((resolve) => setTimeout(resolve, longEnoughForPage))
  } catch {
    // A full device has no room for that: the page waits until the former one has gone.
  }
  await surroundings.skipWaiting()
}

/** Lets the former worker find this version in the places of its own, so that no page has to wait. */
async function standIn(): Promise<void> {
  const cache = await caches.open(appFiles)
  for (const { url } of await cache.keys()) {
    const place = places.get(url.replace(/\?.*/, ''))
    const file = place && place !== url && (await cache.match(place))
    if (file) await cache.put(url, file)
  }
}

/** Pages of the former version may be open still, and ask for its files. Those of earlier ones go. */
async function takePlace(): Promise<void> {
  const cache = await caches.open(appFiles)
  const list = addressOf('versions')
  const former: string[][] = (await (await cache.match(list))?.json()) ?? []
  const versions = [[...places.values()], ...former].slice(0, 2)
  await cache.put(list, Response.json(versions))
  const wanted = new Set([list, ...versions.flat()])
  const old = (await cache.keys()).filter(({ url }) => !wanted.has(url))
  await Promise.all(old.map((request) => cache.delete(request)))
  await surroundings.clients.claim()
}

function answer(event: FetchEvent): void {
  const { request } = event
  const { href, origin, pathname } = new URL(request.url)
  if (request.method !== 'GET' || !href.startsWith(scope)) return
  // The addresses of the app's pages have no dot, and the servers of the platform keep to these two folders.
  const isPage = request.mode === 'navigate' && !/\.|^\/(api|local-server)\//.test(pathname)
  const address = isPage ? page : origin + pathname
  const place = places.get(address)
  // Who asks for the page without going there wants to know what the server has.
  if (place && (isPage || address !== page)) event.respondWith(keptOrFetched(place, request))
  else if (isOfApp(href)) event.respondWith(seenOrFetched(request))
}

const isOfApp = (address: string) =>
  address.startsWith(addressOf('assets/')) && /\.(js|css|woff2?|svg|png|webp|jpe?g)$/.test(address)

async function keptOrFetched(place: string, request: Request): Promise<Response> {
  const kept = await caches.match(place)
  if (kept) return kept
  const answer = await fetch(request)
  if (isCatalogue(place) && answer.ok) void keepCatalogue(place, answer.clone())
  return answer
}

/** The server may have newer texts than this version: those are not kept as its own. */
async function keepCatalogue(place: string, answer: Response): Promise<void> {
  try {
    if (!place.endsWith(`?${await digestOf(answer.clone())}`)) return
    const cache = await caches.open(appFiles)
    await cache.put(place, answer)
  } catch {}
}

/** Faces, pictures, and what a page of the former version asks for. */
async function seenOrFetched(request: Request): Promise<Response> {
  const kept = await caches.match(request.url)
  if (kept) return kept
  const answer = await fetch(request)
  if (answer.status === 200 && !/\.(js|css)$/.test(request.url)) void keep(request.url, answer.clone())
  return answer
}

async function keepSeen(addresses: readonly string[]): Promise<void> {
  for (const address of addresses) {
    const place = places.get(address)
    if (place ? !isCatalogue(address) : !isOfApp(address)) continue
    if (await caches.match(place ?? address)) continue
    // The browser has it still.
    const answer = await fetch(address, { cache: 'force-cache' }).catch(() => null)
    if (answer?.ok) await (place ? keepCatalogue(place, answer) : keep(address, answer))
  }
}

/** Without room the app goes on with what the network gives. */
async function keep(address: string, answer: Response): Promise<void> {
  try {
    const cache = await caches.open(seenFiles)
    await cache.put(address, answer)
    const keys = await cache.keys()
    await Promise.all(keys.slice(0, Math.max(0, keys.length - mostSeen)).map((request) => cache.delete(request)))
  } catch {}
}
