// A service worker: it lives on when the page that asked is closed. `lasting-request.ts` says what for.
import { carriedAddress } from './http-address'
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

/** Nothing else is sent from here, whoever asks. */
const addressOf = (path: string) => absolute(carriedAddress(new URL(path, import.meta.env.VITE_API_BASE_URL).href))
const absolute = (url: string) => new URL(url, location.href).href
const refreshAddress = addressOf('/api/v1/auth/refresh')
const signOutAddress = addressOf('/api/v1/auth/logout')

addEventListener('install', () => void (globalThis as unknown as Surroundings).skipWaiting())

addEventListener('message', (event) => {
  const { data: task, ports } = event as TaskEvent
  ;(event as TaskEvent).waitUntil(perform(task).then((outcome) => ports[0]?.postMessage(outcome ?? null)))
})

async function perform(task: KeeperTask): Promise<LastingOutcome | undefined> {
  if (task === 'wake up') return
  if (task === 'forget') return void (await vault.remove(entry))
  const url = absolute(task.url)
  if (url === refreshAddress) return once(nameOf(refreshAddress, task), findTokens, task)
  if (url === signOutAddress) return once(nameOf(signOutAddress, task), endSession, task)
  return { failure: 'connection' }
}

const nameOf = (address: string, { body }: LastingQuestion) => JSON.stringify([address, body])

/** A question that is asked again while it is under way gets the same answer, whichever page asks it. */
function once(
  name: string,
  ask: (question: LastingQuestion) => Promise<LastingOutcome>,
  question: LastingQuestion,
): Promise<LastingOutcome> {
  const asked = underWay.get(name) ?? ask(question).finally(() => underWay.delete(name))
  underWay.set(name, asked)
  return asked
}

/** The tokens that follow on the given one, until they are forgotten. */
async function findTokens(question: LastingQuestion): Promise<LastingOutcome> {
  const name = nameOf(refreshAddress, question)
  const earlier = await keptAnswer(name)
  if (earlier) return earlier
  const answer = await fetchAnswer(question)
  // A device that keeps nothing still gives the answer to the page that is there.
  if ('status' in answer && answer.status === 200) {
    await vault.write(entry, JSON.stringify({ name, answer })).catch(() => {})
  }
  return answer
}

/** The token to be ended may have been traded for others, which no page will know of. */
async function endSession(question: LastingQuestion): Promise<LastingOutcome> {
  // Both questions carry the token alone.
  const name = nameOf(refreshAddress, question)
  const newer = (await underWay.get(name)) ?? (await keptAnswer(name))
  await vault.remove(entry).catch(() => {})
  return fetchAnswer({ ...question, body: (newer && refreshTokenIn(newer)) ?? question.body })
}

function refreshTokenIn(outcome: LastingOutcome): string | null {
  if (!('status' in outcome) || outcome.status !== 200) return null
  const { refresh_token } = JSON.parse(String(outcome.body))
  return JSON.stringify({ refresh_token })
}

async function fetchAnswer({ headers, ...request }: LastingQuestion): Promise<LastingOutcome> {
  try {
    const received = await send({ ...request, headers: new Headers(headers) })
    return { ...received, headers: [...received.headers] }
  } catch (thrown) {
    if (thrown instanceof TransportFailure) return { failure: thrown.kind }
    throw thrown
  }
}

async function keptAnswer(name: string): Promise<PlainAnswer | null> {
  const text = await vault.read(entry).catch(() => null)
  const kept: KeptAnswer | null = text && JSON.parse(text)
  return kept?.name === name ? kept.answer : null
}
