import { Failure } from './failure'

export interface HttpRequest {
  readonly method: string
  readonly url: string
  readonly headers: Headers
  readonly body?: string | Uint8Array | FormData
  /** Asks for the bytes of a successful answer; error answers are always text. */
  readonly binary?: boolean
  /** Goes on when the page is closed meanwhile; for little requests only. */
  readonly keepalive?: boolean
  /** Its answer must not be lost when the page is closed meanwhile. */
  readonly lasting?: boolean
  readonly onSendProgress?: (sent: number, total: number) => void
}

/** Whatever the server answered, error statuses included. */
export interface HttpAnswer {
  readonly status: number
  readonly statusText: string
  readonly headers: Headers
  readonly body: string | Uint8Array
}

export type HttpTransport = (request: HttpRequest) => Promise<HttpAnswer>

/** No whole answer arrived. The platform does not tell a refused connection from a bad certificate. */
export class TransportFailure extends Failure {
  constructor(
    readonly kind: 'timeout' | 'connection',
    options?: { cause?: unknown },
  ) {
    super(`transport ${kind}`, options)
  }
}

/** How long a server may stay silent. */
const silenceLimit = 20_000

/** How long a body may stand still on its way out: on slow lines it leaves in pieces. */
const standstillLimit = 60_000

export class SilenceTimer {
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly onSilence: () => void) {}

  restart = () => this.wait(silenceLimit)

  /** Some of what is sent has left. */
  restartSending = () => this.wait(standstillLimit)

  stop = () => clearTimeout(this.timer)

  private wait(limit: number): void {
    this.stop()
    this.timer = setTimeout(this.onSilence, limit)
  }
}
