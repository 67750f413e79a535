/*
 * Runs the tracker with its API client and event store against a local server, a store in memory
 * and a faked clock. Each test gets a new tracker, store and server, so nothing queued or counted
 * carries over. As track() starts uploads without waiting for them, the tests await
 * tracker.flush(), which joins an upload under way or begins one.
 */
import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { resetAccountScopedSessions } from '../../core/account-scope'
import { forgetAllServices, provide } from '../../core/registry'
import { LocalStorageService, localStorageService } from '../../core/storage/local-storage-service'
import { memoryDevice } from '../../core/storage/memory-device'
import { testHttp } from '../../net/test-http'
import { memoryKvStore } from '../../platform/memory-kv-store'
import { provideTexts } from '../../text/provide-texts'
import { AppTelemetryApi } from './app-telemetry-api'
import { BehaviorEventStore } from './behavior-event-store'
import { BehaviorTracker } from './behavior-tracker'

beforeAll(async () => void (await provideTexts()))

const path = '/api/v1/reader/telemetry/events'
const second = 1000

let server: LocalServer
let store: BehaviorEventStore
let tracker: BehaviorTracker
let keptAlive: boolean[]

const batches = () => server.log.map(({ body }) => body as { session_id: string; events: readonly { name: string }[] })
const share = (count = 1) => {
  for (let index = 0; index < count; index++) tracker.track('share', { properties: { target_type: 'app' } })
}
/**
 * The age is in seconds. The time of the event is the one field that the clean-up in start() looks
 * at.
 */
const lineOf = (age: number) => JSON.stringify({ occurred_at: new Date(Date.now() - age * second).toISOString() })

beforeEach(() => {
  forgetAllServices()
  vi.useFakeTimers()
  // Keeps the output quiet and lets a test below check the logged message.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  server = createLocalServer()
  keptAlive = []
  // Notes the keepalive flag of the request before passing it on, as the flag matters for uploads
  // from a closing page.
  const fetch = (request: Request) => {
    keptAlive.push(request.keepalive)
    return server.fetch(request)
  }
  store = new BehaviorEventStore(memoryKvStore())
  tracker = new BehaviorTracker(new AppTelemetryApi(testHttp(fetch)), store)
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

describe('what the reader does', () => {
  it('is sent twenty events at a time, and the rest when the page is hidden', async () => {
    tracker.start()
    share(18)
    expect(server.log).toHaveLength(0)
    // app_open and 18 shares made 19 events; this one is the twentieth and starts the upload that
    // the next line waits for.
    share()
    await tracker.flush()
    tracker.paused()
    await tracker.flush()
    tracker.resumed()
    expect(batches().map(({ events }) => events.length)).toEqual([20, 1])
    expect(keptAlive[1]).toBe(true)
    const names = [...server.state.telemetry.events.values()].map(({ name }) => name)
    // The app_open from resumed() is the one event still waiting.
    expect([names[0], names.at(-1), store.queue.length]).toEqual(['app_open', 'app_background', 1])
  })

  it('is not lost when it happens while others are sent', async () => {
    share()
    // The batch is taken from the queue before flush() returns, so the second share is not part of
    // it and must survive the removal of what was sent.
    const sent = tracker.flush()
    share()
    await sent
    expect([server.state.telemetry.events.size, store.queue.length]).toEqual([1, 1])
  })

  it('belongs to a new session after half an hour of nothing', async () => {
    // A pause of exactly 1800 seconds still continues the session; one second more ends it.
    for (const pause of [0, 1800, 1801]) {
      await vi.advanceTimersByTimeAsync(pause * second)
      share()
      await tracker.flush()
    }
    const [first, second_, third] = batches().map(({ session_id }) => session_id)
    expect([second_ === first, third === first]).toEqual([true, false])
  })

  it('is forgotten when another account signs in, and so is the name it went under', () => {
    share()
    // Reading the id creates and stores it, so there is one to compare with after the reset.
    const { deviceId } = store
    resetAccountScopedSessions()
    expect([store.queue, store.deviceId === deviceId]).toEqual([[], false])
  })
})

describe('nothing is recorded', () => {
  it('when the reader does not want it', () => {
    share()
    tracker.setCollectionEnabled(false)
    share()
    expect([tracker.collectionEnabled, store.queue]).toEqual([false, []])
  })

  it('of a guest who was never asked', async () => {
    // An opened storage without a session makes the reader a guest, for whom a choice not yet made
    // counts as no.
    const storage = provide(localStorageService, await LocalStorageService.open(memoryDevice(), 'beta.test'))
    share()
    expect(store.queue).toEqual([])
    tracker.setCollectionEnabled(true)
    share()
    expect(store.queue).toHaveLength(1)
    // The explicit choice alone allowed the recording; nobody has signed in meanwhile.
    expect(storage.hasStoredSession).toBe(false)
  })

  it('when the server does not want it', async () => {
    server.state.telemetry.enabled = false
    share()
    // The answer to this upload switches the tracker off, so the next share is not queued.
    await tracker.flush()
    share()
    expect(store.queue).toEqual([])
  })
})

describe('a failed upload', () => {
  it.each([503, 429] as const)(
    'with %d is tried again after ever longer pauses, and at once when hidden',
    async (status) => {
      server.next(path, { status, times: 'always' })
      share()
      // The pause doubles from 30 seconds; after 960 it would be 1920, but is held at 1800. Each
      // round shows that a flush one millisecond early sends nothing.
      for (const pause of [30, 60, 120, 240, 480, 960, 1800, 1800]) {
        await tracker.flush()
        const sent = server.log.length
        await vi.advanceTimersByTimeAsync(pause * second - 1)
        await tracker.flush()
        expect(server.log).toHaveLength(sent)
        await vi.advanceTimersByTimeAsync(1)
      }
      // Fails once more and opens a new pause of 1800 seconds, so the upload after paused() can
      // succeed only because it is forced.
      await tracker.flush()
      server.recover()
      tracker.paused()
      await tracker.flush()
      expect(store.queue).toEqual([])
    },
  )

  it('that the server refuses for good is dropped', async () => {
    server.next(path, { status: 400 })
    share()
    await tracker.flush()
    expect(store.queue).toEqual([])
    expect(console.warn).toHaveBeenCalledWith('[BehaviorTracker] 行为事件整批被拒：400 unknown_error')
  })
})

describe('what was stored', () => {
  it('is kept for a week, the newest five hundred', () => {
    const [old, recent] = [lineOf(8 * 24 * 3600), lineOf(6 * 24 * 3600)]
    // The damaged line and the one eight days old go first, then 600 are cut to 500. The app_open
    // that start() adds pushes out one more.
    store.changeQueue(() => ['damaged', old, ...Array<string>(600).fill(recent)])
    tracker.start()
    expect([store.queue.length, store.queue[0]]).toEqual([500, recent])
  })

  it('and cannot be read is dropped without a word to the server', async () => {
    // Fifty lines are just one batch, so a single flush clears them.
    store.changeQueue(() => Array<string>(50).fill('damaged'))
    await tracker.flush()
    expect([store.queue, server.log.length]).toEqual([[], 0])
  })
})
