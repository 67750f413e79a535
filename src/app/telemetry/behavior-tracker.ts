/*
 * Records events into a queue on the device and uploads them in batches. track() checks consent,
 * has the event built, renews the session and appends one line of JSON; twenty waiting lines start
 * an upload. flush() sends the oldest lines and removes them after success or a final refusal,
 * while other failures leave them queued and lengthen the pause before the next attempt. start()
 * should come first, since it prunes old lines and sets the time from which foreground use is
 * measured. An account reset empties the queue and forgets device id and session.
 */
import { untracked } from '@preact/signals'
import { AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import type { BehaviorContext, BehaviorEvents } from '../../core/behavior'
import { developerLog } from '../../core/developer-log'
import { newUuidIdempotencyKey } from '../../core/idempotency-key'
import { parseIsoDate } from '../../core/iso-date'
import { isJsonObject, type Json, jsonMap, jsonString } from '../../core/json'
import { isGuest } from '../../core/present-account'
import { parseStoredJson } from '../../core/storage/stored-json'
import { BackendApiError } from '../../net/backend-api-error'
import { asFailure, type Failure } from '../../platform/failure'
import type { AppTelemetryApi } from './app-telemetry-api'
import type { BehaviorEventStore } from './behavior-event-store'
import { BehaviorSchemas } from './behavior-schemas'

const second = 1000
const flushThreshold = 20
const longestQueue = 500
const batchSize = 50
const sessionIdleLimit = 1800 * second
const retention = 7 * 24 * 3600 * second
const [shortestDelay, longestDelay] = [30 * second, 1800 * second]

/** Keeps what the reader does until the server has heard of it, if the reader and the server want that. */
export class BehaviorTracker {
  /**
   * Kept in memory and not set back by a reset, so it holds as long as this tracker does.
   */
  private disabledByServer = false
  private flushing: Promise<void> | null = null
  private failureCount = 0
  private nextAttemptAt = 0
  /** The stretch of use that an event belongs to; a new one begins after a long pause. */
  private sessionId: string | null = null
  private lastActivityAt = 0
  private foregroundSince = 0
  private isBackgrounded = false

  constructor(
    private readonly api: AppTelemetryApi,
    private readonly store: BehaviorEventStore,
  ) {
    const reset = () => this.reset()
    registerAccountReset({ order: AccountResetOrder.behaviorTracker, name: 'behaviorTracker', reset })
  }

  start(): void {
    const oldest = Date.now() - retention
    // New events are appended, so the negative slice keeps the newest.
    this.store.changeQueue((queue) => queue.filter((text) => occurrenceOf(text) >= oldest).slice(-longestQueue))
    this.foregroundSince = Date.now()
    this.track('app_open', { properties: { cold_start: true } })
  }

  /**
   * An arrow property, so it can be handed over as a callback without losing this. The event is
   * queued before the flush so that it can go with it.
   */
  readonly paused = (): void => {
    this.track('app_background', { properties: { foreground_ms: Date.now() - this.foregroundSince } })
    this.isBackgrounded = true
    void this.flush({ force: true })
  }

  readonly resumed = (): void => {
    // Without a pause before it, a resume would count a second opening.
    if (!this.isBackgrounded) return
    this.isBackgrounded = false
    this.foregroundSince = Date.now()
    this.track('app_open', { properties: { cold_start: false } })
  }

  /** Who has an account was told of it in the privacy policy; a guest has to want it first. */
  get collectionEnabled(): boolean {
    // The ?? lets a stored false stand, and untracked keeps a calling effect from subscribing to
    // the account signal.
    return this.store.collectionEnabled ?? !untracked(isGuest)
  }

  setCollectionEnabled(enabled: boolean): void {
    this.store.chooseCollection(enabled)
    if (!enabled) this.forget()
  }

  track<Name extends keyof BehaviorEvents>(event: Name, context: BehaviorContext<Name>): void {
    if (!this.isWanted) return
    const built = BehaviorSchemas.build(event, context, newUuidIdempotencyKey(), new Date())
    if (!built) {
      developerLog('BehaviorTracker', `行为事件不合白名单，已丢弃：${event}`)
      return
    }
    this.touchSession()
    // JSON.stringify escapes line breaks inside strings, so an event stays on one line, as the
    // newline-separated queue requires.
    this.store.changeQueue((queue) => [...queue, JSON.stringify(built)].slice(-longestQueue))
    if (this.store.queue.length >= flushThreshold) void this.flush()
  }

  /** Sends the oldest events; a forced flush does not wait for the pause after a failure to be over. */
  flush({ force = false } = {}): Promise<void> {
    // Calls made during an upload share its promise, so this tracker has one batch under way at a
    // time.
    this.flushing ??= this.sendBatch(force).finally(() => {
      this.flushing = null
    })
    return this.flushing
  }

  /** What one account did is not told under the next. */
  private reset(): void {
    this.forget()
    this.failureCount = 0
    this.nextAttemptAt = 0
  }

  private forget(): void {
    this.store.changeQueue(() => [])
    this.store.forgetDevice()
    this.sessionId = null
  }

  private get isWanted(): boolean {
    return this.collectionEnabled && !this.disabledByServer
  }

  private touchSession(): string {
    const now = Date.now()
    // Exactly 1800 seconds of idleness still belong to the old session.
    if (this.sessionId === null || now - this.lastActivityAt > sessionIdleLimit)
      this.sessionId = newUuidIdempotencyKey()
    this.lastActivityAt = now
    return this.sessionId
  }

  private async sendBatch(force: boolean): Promise<void> {
    const batch = this.store.queue.slice(0, batchSize)
    if (batch.length === 0 || !this.isWanted || (!force && Date.now() < this.nextAttemptAt)) return
    // Unreadable lines are not sent but remain in batch, so drop() removes them too and they
    // cannot block the queue.
    const events = batch.map(parseEvent).filter((event) => event !== null)
    try {
      if (events.length > 0 && !(await this.send(events))) {
        this.disabledByServer = true
        this.store.changeQueue(() => [])
        return
      }
      this.drop(batch)
      this.failureCount = 0
      this.nextAttemptAt = 0
    } catch (thrown) {
      // The failure ends here, so callers that ignore the promise of flush() cause no unhandled
      // rejection.
      this.handleFailure(asFailure(thrown), batch)
    }
  }

  private send(events: readonly Json[]): Promise<boolean> {
    // Null when lines from an earlier run are sent before anything was tracked. An existing
    // session is not prolonged by an upload.
    const sessionId = this.sessionId ?? this.touchSession()
    return this.api.send({ sessionId, deviceId: this.store.deviceId, events })
  }

  private handleFailure(failure: Failure, batch: readonly string[]): void {
    // Zero stands for a failure without an HTTP status, which is tried again like 429 and 5xx.
    const status = (failure instanceof BackendApiError && failure.httpStatus) || 0
    if (status !== 0 && status !== 429 && status < 500) {
      developerLog('BehaviorTracker', `行为事件整批被拒：${status} ${(failure as BackendApiError).code}`)
      this.drop(batch)
      return
    }
    // The count is raised afterwards, so the first failure waits 30 seconds, the sixth 960 and the
    // seventh 1800 instead of 1920.
    this.nextAttemptAt = Date.now() + Math.min(shortestDelay * 2 ** this.failureCount, longestDelay)
    this.failureCount++
  }

  /** Others may have come in while these were sent. */
  private drop(batch: readonly string[]): void {
    // Compares whole lines instead of cutting off the first ones, because another tab may have
    // changed the front of the queue.
    this.store.changeQueue((queue) => queue.filter((text) => !batch.includes(text)))
  }
}

function parseEvent(text: string): Json | null {
  const event = parseStoredJson(text)
  return isJsonObject(event) ? event : null
}

/**
 * A line without a readable date counts as older than any limit, so start() removes it.
 */
const occurrenceOf = (text: string) =>
  parseIsoDate(jsonString(jsonMap(parseStoredJson(text)), 'occurred_at'))?.getTime() ?? Number.NEGATIVE_INFINITY
