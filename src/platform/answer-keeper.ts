// A service worker: it lives on when the page that asked is closed. `lasting-request.ts` says what for.
import { fetchTransport } from './http-fetch'
import { type HttpAnswer, TransportFailure } from './http-transport'
import { PlatformCredentialVault } from './secure-storage'

export interface LastingQuestion {
  readonly method: string
  readonly url: string
  readonly headers: [string, string][]
  readonly body: string
}

type PlainAnswer = Omit<HttpAnswer, 'headers'> & { readonly headers: [string, string][] }

export type LastingOutcome = PlainAnswer | { readonly failure: TransportFailure['kind'] }

export type KeeperTask = LastingQuestion | 'forget' | 'wake up'

interface KeptAnswer {
  readonly name: string
  readonly answer: PlainAnswer
}

/** What a service worker knows beyond a page, as far as it matters here. */
interface Surroundings {
  skipWaiting(): Promise<void>
}
interface TaskEvent extends MessageEvent<KeeperTask> {
  waitUntil(work: Promise<unknown>): void
}

/** Sealed like the credentials, since there are some in it. */
const entry = 'varnel.kept_answer'
const vault = new PlatformCredentialVault()
const send = fetchTransport((request) => fetch(request))
const underWay = new Map<string, Promise<LastingOutcome>>()

addEventListener('install', () => void (globalThis as unknown as Surroundings).skipWaiting())

addEventListener('message', (event) => {
  const { data: task, ports } = event as TaskEvent
  const work = task === 'wake up' ? Promise.resolve() : task === 'forget' ? vault.remove(entry) : answer(task)
  ;(event as TaskEvent).waitUntil(work.then((outcome) => ports[0]?.postMessage(outcome ?? null)))
})

/** The same question gets the same answer, whichever page asks it, until that answer is forgotten. */
function answer(question: LastingQuestion): Promise<LastingOutcome> {
  const name = JSON.stringify([question.url, question.body])
  const asked = underWay.get(name) ?? findAnswer(name, question).finally(() => underWay.delete(name))
  underWay.set(name, asked)
  return asked
}

async function findAnswer(name: string, { headers, ...request }: LastingQuestion): Promise<LastingOutcome> {
  const earlier = await keptAnswer().catch(() => null)
  if (earlier?.name === name) return earlier.answer
  try {
    const received = await send({ ...request, headers: new Headers(headers) })
    const answer: PlainAnswer = { ...received, headers: [...received.headers] }
    // A device that keeps nothing still gives the answer to the page that is there.
    if (answer.status === 200) await vault.write(entry, JSON.stringify({ name, answer })).catch(() => {})
    return answer
  } catch (thrown) {
    if (thrown instanceof TransportFailure) return { failure: thrown.kind }
    throw thrown
  }
}

async function keptAnswer(): Promise<KeptAnswer | null> {
  const kept = await vault.read(entry)
  return kept === null ? null : JSON.parse(kept)
}
