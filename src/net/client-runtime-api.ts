import { jsonMap } from '../core/json'
import { service } from '../core/registry'
import { VarnelErrorText } from '../text/groups/app/error-text'
import { textNow } from '../text/use-text'
import { ClientEnvironmentException, HttpError } from './http-failures'
import type { HttpUtil } from './http-util'
import { runtimePath } from './runtime-path'

/** What the build says about the server it belongs to. */
export interface ServerEnvironment {
  readonly channel: string
  readonly storageNamespace: string
}

/**
 * Asks the server which environment it is before the first request is sent to it, and again after a lost connection or
 * a stay in the background. A build never talks to the server of another environment.
 */
export class ClientRuntimeApi {
  private isVerified = false
  private offersBookmarkPositions = false
  private offersAiCollection = false
  private generation = 0
  private inFlight: Promise<void> | null = null

  constructor(
    /** A client without token, locale, cache or runtime check. */
    private readonly http: HttpUtil,
    readonly environment: ServerEnvironment,
  ) {}

  get bookmarkPositions(): boolean {
    return this.offersBookmarkPositions
  }

  get aiCollection(): boolean {
    return this.offersAiCollection
  }

  /** Every caller shares the check that is under way. */
  verify(): Promise<void> {
    if (this.isVerified) return Promise.resolve()
    this.inFlight ??= this.check(this.generation)
    return this.inFlight
  }

  /** The next request asks again; a check that is under way doesn't count any more. */
  invalidate(): void {
    this.generation++
    this.isVerified = false
    this.inFlight = null
  }

  private async check(generation: number): Promise<void> {
    try {
      const answer = jsonMap(await this.ask())
      const environment = answer.environment
      if (environment !== 'prod' && environment !== 'beta') throw new ClientEnvironmentException('invalidResponse')
      if (generation !== this.generation) throw new ClientEnvironmentException('unavailable')
      if (environment !== this.environment.channel) throw new ClientEnvironmentException('mismatch')
      const features = jsonMap(answer, 'features')
      this.offersBookmarkPositions = features.bookmark_positions === true
      this.offersAiCollection = features.ai_collection === true
      this.isVerified = true
    } finally {
      if (generation === this.generation) this.inFlight = null
    }
  }

  private async ask(): Promise<unknown> {
    try {
      return await this.http.publicGet(runtimePath)
    } catch (thrown) {
      if (!(thrown instanceof HttpError)) throw thrown
      // A gateway answers for a server that is being replaced: what the device has kept serves until that is back.
      if ([502, 503, 504].includes(thrown.status)) {
        throw new ClientEnvironmentException('unavailable', textNow(VarnelErrorText).serviceUpdating)
      }
      throw new ClientEnvironmentException(thrown.status === 0 ? 'unavailable' : 'invalidResponse')
    }
  }
}

export const clientRuntimeApi = service<ClientRuntimeApi>('ClientRuntimeApi', () => {
  throw new Error('start-up provides the runtime check')
})
