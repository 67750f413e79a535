import { appAddress } from './app-address'
import type { AppKeeperTask } from './app-keeper'
import { within } from './within'

// The browser looks for another version whenever the app starts. It is fetched beside the one in use, and waits: it takes
// the former one's place as a whole, when the reader says so or when no page of the app is open any more.

/** How long a reader who wants to try again waits for another version, in milliseconds. */
const patience = 8000

/** While developing, every start has the newest files. */
const isOffered = import.meta.env.PROD && 'serviceWorker' in navigator
const tell = (worker: ServiceWorker, task: AppKeeperTask) => worker.postMessage(task)

/** So long, in milliseconds, the first page takes on a slow line. From the device it takes next to no time. */
const slowAnswer = 200

/** Whether the app was fetched over a slow line just now. */
export function cameSlowly(): boolean {
  const [page] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  return page !== undefined && page.responseEnd - page.requestStart > slowAnswer
}

/** Has the app kept on the device, for starts without a network. To be called once the first screen stands. */
export async function keepAppOnDevice(): Promise<void> {
  if (!isOffered) return
  await navigator.serviceWorker.register(appAddress('service-worker.js')).catch(() => null)
  const { active } = await navigator.serviceWorker.ready
  const seen = performance.getEntriesByType('resource').map(({ name }) => name)
  if (active) tell(active, { seen })
}

/** Another version that lies ready on the device. Waits while it is being fetched. */
export async function findNewerVersion(): Promise<{ readonly takeOver: () => void } | null> {
  if (!isOffered) return null
  const registration = await navigator.serviceWorker.getRegistration(appAddress()).catch(() => undefined)
  if (registration?.scope !== appAddress()) return null
  await registration.update().catch(() => {})
  const worker = registration.installing ?? registration.waiting
  if (!worker || !registration.active || !(await isFetched(worker))) return null
  return {
    takeOver() {
      // Another tab may have been first.
      if (worker.state !== 'installed') return location.reload()
      for (const sign of ['message', 'controllerchange'])
        navigator.serviceWorker.addEventListener(sign, () => location.reload(), { once: true })
      tell(worker, 'take over')
    },
  }
}

const isFetched = (worker: ServiceWorker) =>
  new Promise<boolean>((resolve) => {
    const look = () => {
      if (worker.state !== 'installing') resolve(worker.state === 'installed')
    }
    worker.addEventListener('statechange', look)
    look()
  })

/** The page as the server has it; null when it can't be had. */
async function servedPage(): Promise<string | null> {
  const served = await fetch(appAddress(), { cache: 'no-store', signal: AbortSignal.timeout(patience) }).catch(
    () => null,
  )
  return served?.ok ? served.text() : null
}

/** Whether the server has another version of the page: the files that this one still lacks are gone then. */
export async function isOutdated(): Promise<boolean> {
  const ownScript = document.querySelector('script[type=module][src]')?.getAttribute('src')
  const served = await servedPage()
  return Boolean(ownScript && served && !served.includes(ownScript))
}

/** Firefox asks only once for a part of the app: what got lost on the way can't be had any more before the next start. */
const remembersLostParts = () => CSS.supports('-moz-appearance', 'none')

/** For a part of the app that could not be fetched: the next import brings it, or the page starts anew where only that does. */
export async function regainLostPart(): Promise<void> {
  const newer = await within(patience, findNewerVersion())
  if (newer) newer.takeOver()
  else if (remembersLostParts() ? await servedPage() : await isOutdated()) location.reload()
  else await within(patience, fetchLostParts())
}

/**
 * What got lost while it was fetched ahead, WebKit doesn't ask for again when it is imported, not even after a reload: only
 * once it was fetched in another way.
 */
async function fetchLostParts(): Promise<void> {
  const ahead = [...document.querySelectorAll<HTMLLinkElement>('link[rel$=preload]')]
  const fetchPart = async ({ href }: HTMLLinkElement) => (await fetch(href, { cache: 'force-cache' })).blob()
  await Promise.allSettled(ahead.map(fetchPart))
}
