/**
 * Apple's phones zoom in on a field whose letters are small, and stay there. Their browser heeds this limit for that zoom
 * alone: the reader can still zoom by hand. Other browsers would take it away, and do not zoom by themselves.
 */
export function preventFocusZoom(): void {
  const viewport = document.querySelector<HTMLMetaElement>('meta[name=viewport]')
  const isApplePhone = CSS.supports('-webkit-touch-callout', 'none')
  if (!viewport || !isApplePhone || viewport.content.includes('maximum-scale')) return
  viewport.content += ', maximum-scale=1'
}
