/** Waits so many milliseconds, or less: when the network or the reader comes back, trying again is worth more. */
export function betterMoment(longest = 3_600_000): Promise<void> {
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer)
      globalThis.removeEventListener?.('online', end)
      globalThis.removeEventListener?.('focus', end)
      globalThis.removeEventListener?.('pageshow', end)
      globalThis.document?.removeEventListener('visibilitychange', onSeen)
      resolve()
    }
    const onSeen = () => void (document.hidden || end())
    const timer = setTimeout(end, longest)
    globalThis.addEventListener?.('online', end)
    globalThis.addEventListener?.('focus', end)
    globalThis.addEventListener?.('pageshow', end)
    globalThis.document?.addEventListener('visibilitychange', onSeen)
  })
}
