import { jsonMap } from '../core/json'
import type { HttpAnswer } from '../platform/http-transport'
import { VarnelErrorText } from '../text/groups/app/error-text'
import { textNow } from '../text/use-text'
import { decodePayload, isErrorEnvelope } from './backend-api-error'
import { HttpError } from './http-failures'

export interface HttpReply {
  /** A JSON value, a text, or bytes. */
  readonly data: unknown
  /** False for an answer from the offline cache and for one that the server wants nobody to keep. */
  readonly cacheable: boolean
  readonly cacheControl: string | null
}

export const HttpReply = {
  /** Whether the device has answered for a server that it could not reach. */
  isStandIn: ({ cacheable, cacheControl }: HttpReply): boolean => !cacheable && cacheControl === null,

  /** Whether a caller may keep a copy of its own for offline use. */
  offlineStorable: ({ cacheable, cacheControl }: HttpReply): boolean =>
    cacheable && !directives(cacheControl).some((part) => part === 'no-store' || part === 'no-cache'),
}

const directives = (cacheControl: string | null) =>
  (cacheControl ?? '').split(',').map((part) => part.trim().toLowerCase())

/**
 * Whether a gateway answered because the service behind it is being replaced. The app server's own refusal, an error
 * envelope without a time to come back, is final.
 */
export const isServiceUpdating = ({ status, headers, body }: HttpAnswer): boolean =>
  [502, 503, 504].includes(status) && (headers.has('retry-after') || !isErrorEnvelope(decodePayload(body)))

/** Gives the answer's data, or throws what the status says. */
export function readAnswer(answer: HttpAnswer): HttpReply {
  const data = decodePayload(answer.body)
  if (answer.status < 200 || answer.status > 299) throw errorOf(answer, data)
  const cacheControl = answer.headers.get('cache-control')
  return { data, cacheable: !directives(cacheControl).includes('no-store'), cacheControl }
}

function errorOf(answer: HttpAnswer, data: unknown): HttpError {
  if (!isServiceUpdating(answer)) {
    return new HttpError(answer.status, answer.statusText || textNow(VarnelErrorText).requestFailed, data)
  }
  const message = textNow(VarnelErrorText).serviceUpdating
  const { code, request_id } = jsonMap(data, 'error')
  const error = { code: code ?? 'service_unavailable', message, ...(request_id != null && { request_id }) }
  return new HttpError(answer.status, message, { error })
}
