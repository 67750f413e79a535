// Random names for requests that must not be applied twice: made once per action of the reader, sent again with it.

/** 24 characters of the URL-safe Base64 alphabet. */
export function newIdempotencyKey(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(18))
  return btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
}

export const newUuidIdempotencyKey = (): string => crypto.randomUUID()
