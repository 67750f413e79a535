export interface TabForLater {
  readonly show: (address: string) => void
  readonly close: () => void
}

/**
 * A tab for a page whose address isn't known yet. Browsers open one only at a tap, so it starts with a few
 * words of ours. The page gets no way back to us. Null when the browser opened none.
 */
export function openTabForLater(words: string): TabForLater | null {
  const opened = window.open('', '_blank')
  if (!opened) return null
  opened.opener = null
  opened.document.title = opened.document.body.textContent = words
  return {
    show: (address) => opened.location.replace(new URL(address, location.href)),
    close: () => opened.close(),
  }
}

/** To be called from a tap. Some browsers open no tabs, such as those inside other apps: there the page takes our place. */
export function showInTab(address: string): void {
  const tab = openTabForLater('')
  if (tab) tab.show(address)
  else location.assign(address)
}
