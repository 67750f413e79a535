import { randomText } from '../platform/random-text'

// Random names for requests that must not be applied twice: made once per action of the reader, sent again with it.

/** 24 characters of the URL-safe Base64 alphabet. */
export const newIdempotencyKey = (): string => randomText(18)

export const newUuidIdempotencyKey = (): string => crypto.randomUUID()
