export interface TabForLater {
  readonly show: (address: string) => void
  readonly close: () => void
}

/**
 * A tab for a page whose address isn't known yet. Browsers open one only at a tap, so it starts empty. The page gets no way
 * back to ours. Null when the browser opened none.
 */
export function openTabForLater(): TabForLater | null {
  const opened = window.open('', '_blank')
  if (!opened) return null
  opened.opener = null
  return {
    show: (address) => opened.location.replace(new URL(address, location.href)),
    close: () => opened.close(),
  }
}
