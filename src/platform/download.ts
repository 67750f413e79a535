import { Failure } from './failure'
import { carriedAddress } from './http-address'
import { SilenceTimer, TransportFailure } from './http-transport'

class DownloadFailure extends Failure {}

interface DownloadOptions {
  /** In bytes; what turns out larger is given up at once. */
  readonly limit: number
  /** How many bytes have come. */
  readonly onBytes?: (received: number) => void
}

/** Fetches a public file. Its host has to let pages of other origins read it, and may not send them elsewhere. */
export async function download(url: string, { limit, onBytes }: DownloadOptions): Promise<Uint8Array<ArrayBuffer>> {
  const abort = new AbortController()
  const silence = new SilenceTimer(() => abort.abort())
  try {
    silence.restart()
    const response = await fetch(carriedAddress(url), { credentials: 'omit', redirect: 'error', signal: abort.signal })
    if (!response.ok || !response.body) throw new DownloadFailure(`The host answered ${response.status}`)
    let received = 0
    const counted = new TransformStream<Uint8Array, Uint8Array>({
      transform(chunk, controller) {
        silence.restart()
        received += chunk.length
        if (received > limit) throw new DownloadFailure('The file is larger than it should be')
        onBytes?.(received)
        controller.enqueue(chunk)
      },
    })
    return new Uint8Array(await new Response(response.body.pipeThrough(counted)).arrayBuffer())
  } catch (cause) {
    if (cause instanceof Failure) throw cause
    throw new TransportFailure(abort.signal.aborted ? 'timeout' : 'connection', { cause })
  } finally {
    silence.stop()
  }
}
