import { isJsonObject, type Json, jsonMap, jsonStringOrNull, jsonText } from '../core/json'
import { Failure } from '../platform/failure'
import { VarnelErrorText } from '../text/groups/app/error-text'
import { textNow } from '../text/use-text'

interface BackendApiErrorFields {
  readonly code: string
  readonly message: string
  readonly httpStatus?: number | null
  readonly messageKey?: string | null
  readonly locale?: string | null
  readonly requestId?: string | null
  readonly params?: Readonly<Record<string, string>>
  readonly payload?: unknown
}

/**
 * The reader confirmed something with a wrong password. The session is good, and sending it again would count as another
 * wrong try.
 */
export const wrongProofs: readonly unknown[] = ['invalid_credentials', 'reauthentication_required']

/** What every failed call of an API class ends with. */
export class BackendApiError extends Failure {
  /** None for errors made here from a malformed answer, 0 when no answer arrived. */
  readonly httpStatus: number | null
  /** A code the API class declares, else "unknown_error". */
  readonly code: string
  readonly messageKey: string | null
  readonly locale: string | null
  readonly requestId: string | null
  readonly params: Readonly<Record<string, string>>
  /** The failed answer's body as it was delivered. */
  readonly payload: unknown

  constructor(fields: BackendApiErrorFields) {
    super(fields.message)
    this.code = fields.code
    this.httpStatus = fields.httpStatus ?? null
    this.messageKey = fields.messageKey ?? null
    this.locale = fields.locale ?? null
    this.requestId = fields.requestId ?? null
    this.params = fields.params ?? {}
    this.payload = fields.payload ?? null
  }

  override get isServerAway() {
    return this.httpStatus !== null && [0, 502, 503, 504].includes(this.httpStatus)
  }

  get isSessionExpired() {
    return (this.httpStatus === 401 && !wrongProofs.includes(this.code)) || this.code === 'session_inactive'
  }

  /** The server knows it no more. A gateway's page doesn't say so. */
  get isGone() {
    return (this.httpStatus === 404 || this.httpStatus === 410) && !isGatewayPage(this.payload)
  }

  get isRateLimited() {
    return this.httpStatus === 429 || this.code === 'rate_limited'
  }

  get isDeadlock() {
    return this.code === 'conflict' && this.params.reason === 'deadlock'
  }

  get isChapterSourceUpdating() {
    return this.code === 'chapter_source_updating'
  }

  get isChapterSourceChanged() {
    return this.code === 'chapter_source_changed'
  }

  override toString() {
    return `BackendApiError(${this.httpStatus}, ${this.code}, ${this.message})`
  }
}

/** An answer of the wrong shape. */
export const invalidResponse = (code = 'unknown_error') =>
  new BackendApiError({ code, message: textNow(VarnelErrorText).invalidResponse })

/** The server's own words where it sent some. */
export const backendMessageOr = (error: unknown, fallback: string): string =>
  error instanceof BackendApiError && error.message.trim() !== '' ? error.message : fallback

/** Reads the envelope in which the server reports a failed call. Any other body still gives the best message there is. */
export function parseErrorEnvelope(
  data: unknown,
  fallbackMessage: string,
  declaredCodes: ReadonlySet<string>,
  httpStatus: number | null = null,
): BackendApiError {
  const payload = jsonMap(decodePayload(data))
  if (!isErrorEnvelope(payload)) {
    const message = jsonStringOrNull(payload, 'message') ?? jsonStringOrNull(payload, 'detail') ?? fallbackMessage
    return new BackendApiError({ code: 'unknown_error', message, httpStatus, payload: data })
  }
  const error = jsonMap(payload, 'error')
  const rawCode = jsonStringOrNull(error, 'code')
  const messageKey = jsonStringOrNull(error, 'message_key')
  return new BackendApiError({
    code: normalizeErrorCode(rawCode, declaredCodes),
    message: jsonStringOrNull(error, 'message') ?? messageKey ?? rawCode ?? fallbackMessage,
    httpStatus,
    messageKey,
    locale: jsonStringOrNull(error, 'locale'),
    requestId: jsonStringOrNull(error, 'request_id'),
    params: stringMap(jsonMap(error, 'params')),
    payload: data,
  })
}

export function normalizeErrorCode(code: string | null, declaredCodes: ReadonlySet<string>): string {
  if (!code) return 'unknown_error'
  return declaredCodes.size === 0 || declaredCodes.has(code) ? code : 'unknown_error'
}

/** Whether a decoded body is the app server's own word, as a gateway's error page is not. */
export const isErrorEnvelope = (body: unknown): boolean => isJsonObject(jsonMap(body).error)

/** Whether a gateway answers with a page of its own, whatever its status: the server may know nothing of the request. */
export const isGatewayPage = (body: unknown): boolean => typeof body === 'string' && body.trimStart().startsWith('<')

/** Parses a JSON text; text of any other kind stays as it is. */
export function decodePayload(data: unknown): unknown {
  if (typeof data !== 'string' || data === '') return data
  try {
    return JSON.parse(data)
  } catch {
    return data
  }
}

const stringMap = (map: Json) =>
  Object.fromEntries(Object.entries(map).map(([key, value]) => [key, jsonText(value) ?? 'null']))

/**
 * For requests that carry a key, so that the server makes nothing twice: whether the next try needs a new one, since this
 * one was refused for good. Without an answer, and when the server was busy or found fault with the request, the key stays.
 */
export const needsNewKey = (failure: unknown): boolean =>
  failure instanceof BackendApiError &&
  failure.httpStatus !== null &&
  ![0, 400, 409, 422, 429, 503].includes(failure.httpStatus)
