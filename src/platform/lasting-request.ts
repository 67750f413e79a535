import type { KeeperTask, LastingOutcome } from './answer-keeper'
import keeperAddress from './answer-keeper?worker&url'
import { type HttpTransport, TransportFailure } from './http-transport'
import { within } from './within'

// A refresh token serves once. When the page is closed or loaded anew before the answer with the next one is there, that
// answer must not be lost with it, or the reader is signed out. So a service worker asks, and keeps what the server says
// for the page that comes next.

/** While developing, the page asks by itself. */
const isOffered = import.meta.env.PROD && 'serviceWorker' in navigator

/** Has the worker installed, for later requests. Without it they are as short-lived as their page. */
export function prepareLastingRequests(): void {
  if (isOffered) navigator.serviceWorker.register(keeperAddress).catch(() => {})
}

/** Sends a request whose answer outlives the page where the browser can do that, elsewhere as `otherwise` does. */
export const lastingTransport =
  (otherwise: HttpTransport): HttpTransport =>
  async (request) => {
    const keeper = await findKeeper()
    if (!keeper) return otherwise(request)
    const { method, url, headers, body } = request
    const question = { method, url, headers: [...headers], body: String(body ?? '') }
    // What may be the page's last request is handed over at once.
    const asked = request.keepalive && ask(keeper, question)
    // One that doesn't wake up must not keep the reader from their account.
    if ((await within(1000, give(keeper, 'wake up'))) === undefined) return otherwise(request)
    const outcome = await (asked || ask(keeper, question))
    if (!outcome || 'failure' in outcome) throw new TransportFailure(outcome?.failure ?? 'timeout')
    return { ...outcome, headers: new Headers(outcome.headers) }
  }

/** Once an answer has served, nothing of it stays. */
export async function forgetLastingAnswer(): Promise<void> {
  const keeper = await findKeeper()
  if (keeper) await within(1000, give(keeper, 'forget'))
}

/** Browsers end workers half way: one that is asked again begins anew, one that is still at it isn't disturbed. */
async function ask(keeper: ServiceWorker, question: KeeperTask): Promise<LastingOutcome | undefined> {
  const answers: Promise<unknown>[] = []
  for (let waited = 0; waited < 45_000; waited += 3000) {
    answers.push(give(keeper, question))
    const outcome = await within(3000, Promise.race(answers))
    if (outcome) return outcome as LastingOutcome
  }
  return undefined
}

async function findKeeper(): Promise<ServiceWorker | null> {
  if (!isOffered) return null
  // It has nothing to do with pages; its scope is the folder that it lies in.
  const scope = new URL('.', new URL(keeperAddress, location.href))
  const finding = navigator.serviceWorker.getRegistration(scope).catch(() => undefined)
  const registration = await within(1000, finding)
  // Where it isn't there yet, the browser names the worker that keeps the app.
  return registration?.scope === scope.href ? registration.active : null
}

/** What the worker says to a task. */
function give(keeper: ServiceWorker, task: KeeperTask): Promise<unknown> {
  const { port1, port2 } = new MessageChannel()
  return new Promise((resolve) => {
    port1.onmessage = ({ data }) => {
      port1.close()
      resolve(data)
    }
    keeper.postMessage(task, [port2])
  })
}
