/**
 * The address that the app was opened with, such as "/reader?workId=7"; null for its own. Handed out once: what is open
 * later has no address.
 */
export function takeStartAddress(): string | null {
  const { pathname, search } = location
  if (pathname === '/' || pathname.endsWith('.html')) return null
  history.replaceState(history.state, '', '/')
  return pathname + search
}
