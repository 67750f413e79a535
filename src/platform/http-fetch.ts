import { type HttpTransport, SilenceTimer, TransportFailure } from './http-transport'

type Fetch = (request: Request) => Response | Promise<Response>

/** Speaks HTTP through `fetch`, or through a server's own entry in a test. */
export function fetchTransport(fetch: Fetch): HttpTransport {
  return async ({ method, url, headers, body, binary, keepalive }) => {
    const abort = new AbortController()
    const silence = new SilenceTimer(() => abort.abort())
    // Made outside the `try`: a malformed address or header is a mistake in the program, not a lost connection.
    const request = new Request(url, {
      method,
      headers,
      body: body as BodyInit | undefined,
      cache: 'no-store',
      credentials: 'omit',
      redirect: 'manual',
      keepalive,
      signal: abort.signal,
    })
    try {
      silence.restart()
      const response = await fetch(request)
      const received = new Response(response.body?.pipeThrough(watched(silence.restart)) ?? null)
      return {
        status: response.status,
        statusText: response.statusText,
        headers: response.headers,
        body: binary && response.ok ? new Uint8Array(await received.arrayBuffer()) : await received.text(),
      }
    } catch (cause) {
      throw new TransportFailure(abort.signal.aborted ? 'timeout' : 'connection', { cause })
    } finally {
      silence.stop()
    }
  }
}

const watched = (onChunk: () => void) =>
  new TransformStream<Uint8Array, Uint8Array>({
    transform(chunk, controller) {
      onChunk()
      controller.enqueue(chunk)
    },
  })
