/**
 * Reaches the app's other tabs. Where the reader lets the site keep nothing, Firefox refuses this as well; then the tab is
 * alone.
 */
export function openTabChannel(name: string): BroadcastChannel | null {
  try {
    return new BroadcastChannel(name)
  } catch {
    return null
  }
}
