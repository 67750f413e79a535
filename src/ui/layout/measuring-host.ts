let host: HTMLElement | undefined

/** Where text is laid out that nobody sees. It is sealed off, so that the page around it is never laid out again. */
export function measuringHost(): HTMLElement {
  if (host?.isConnected) return host
  host = document.createElement('div')
  host.ariaHidden = 'true'
  host.setAttribute('style', 'position:fixed;inset:0;contain:strict;visibility:hidden;pointer-events:none')
  document.body.append(host)
  return host
}
