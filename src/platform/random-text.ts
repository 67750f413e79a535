/** Random bytes in the URL-safe Base64 alphabet: four characters for three of them. */
export const randomText = (byteCount: number): string =>
  btoa(String.fromCharCode(...crypto.getRandomValues(new Uint8Array(byteCount))))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
