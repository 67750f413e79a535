/** Calls once when the network is back; never when it isn't away. */
export function onceBackOnline(call: () => void): void {
  if (globalThis.navigator?.onLine === false) globalThis.addEventListener?.('online', call, { once: true })
}
