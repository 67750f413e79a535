/**
 * An address from the server for which a page may fetch something, or null: only plain public https ones, none that
 * carries a user's name.
 */
export function publicAddress(address: string): string | null {
  if (!/^https:\/\//i.test(address) || !URL.canParse(address)) return null
  const url = new URL(address)
  return url.username === '' && url.password === '' ? url.href : null
}
