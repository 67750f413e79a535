/**
 * The browser's history holds one guard entry above the page's own, so that "back" reaches the app instead of leaving
 * it. The listener answers whether it had something to go back from; if not, the reader leaves.
 */
export function listenToBackPresses(goBack: () => boolean): void {
  const armed = { appGuard: true }
  if (history.state?.appGuard !== true) history.pushState(armed, '')

  window.addEventListener('popstate', () => {
    if (goBack()) history.pushState(armed, '')
    else history.back()
  })

  window.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || event.isComposing || event.defaultPrevented) return
    if (goBack()) event.preventDefault()
  })
}
