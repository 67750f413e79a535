import { type HttpTransport, SilenceTimer, TransportFailure } from './http-transport'

/**
 * Sends a file or a form. `fetch` neither tells how much of a body has left nor when the last byte did, so a slow
 * upload could not be told from a silent server.
 */
export const uploadTransport: HttpTransport = ({ method, url, headers, body, onSendProgress }) =>
  new Promise((resolve, reject) => {
    const request = new XMLHttpRequest()
    const fail = (kind: 'timeout' | 'connection') => {
      silence.stop()
      reject(new TransportFailure(kind))
    }
    const silence = new SilenceTimer(() => {
      fail('timeout')
      request.abort()
    })
    request.upload.onprogress = ({ loaded, total }) => {
      silence.restartSending()
      onSendProgress?.(loaded, total)
    }
    request.upload.onload = silence.restart
    request.onprogress = silence.restart
    request.onerror = () => fail('connection')
    request.onabort = () => fail('connection')
    request.onload = () => {
      silence.stop()
      resolve({
        status: request.status,
        statusText: request.statusText,
        headers: receivedHeaders(request),
        body: request.responseText,
      })
    }
    request.open(method, url)
    headers.forEach((value, name) => {
      request.setRequestHeader(name, value)
    })
    silence.restart()
    request.send(body as XMLHttpRequestBodyInit)
  })

function receivedHeaders(request: XMLHttpRequest): Headers {
  const headers = new Headers()
  for (const line of request.getAllResponseHeaders().trim().split('\r\n')) {
    const colon = line.indexOf(':')
    if (colon > 0) headers.append(line.slice(0, colon), line.slice(colon + 1).trim())
  }
  return headers
}
