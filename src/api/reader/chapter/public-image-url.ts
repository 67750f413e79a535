/**
 * An image address from the server, or none. Only plain public https addresses are loaded: one that carries a user's
 * name or points anywhere else never reaches an image element.
 */
export function publicImageUrl(address: string): string | null {
  if (!/^https:\/\//i.test(address) || !URL.canParse(address)) return null
  const url = new URL(address)
  return url.username === '' && url.password === '' ? url.href : null
}
