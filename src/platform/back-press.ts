/** How many times a reader goes back at most without a tap in between. */
const mostPlaces = 10

/** Safari goes back by itself when a finger swipes from the edge, also on the home screen; iPads call themselves Macs. */
export const hasOwnBackSwipe = (): boolean =>
  /iPhone|iPad/.test(navigator.userAgent) || (/Macintosh/.test(navigator.userAgent) && navigator.maxTouchPoints > 1)

/** How far the browser's history stands above the page's own entry. */
const place = (): number => history.state?.appPlace ?? 0
const addPlace = () => history.pushState({ appPlace: place() + 1 }, '')

/**
 * The browser's history holds entries above the page's own, so that "back" reaches the app instead of leaving it. The
 * listener returns whether it had something to go back from; if not, the reader leaves.
 *
 * Each tap adds an entry: browsers pass over those that a page has added by itself, without the reader's doing.
 */
export function listenToBackPresses(goBack: () => boolean): void {
  let last = place()
  const arm = () => {
    if (place() < mostPlaces) addPlace()
    last = place()
  }
  if (last === 0) arm()
  window.addEventListener('click', ({ isTrusted }) => isTrusted && arm(), true)

  window.addEventListener('popstate', () => {
    const isForward = place() > last
    last = place()
    if (isForward) return
    if (!goBack()) history.go(-(last || 1))
    else if (last === 0) arm()
  })

  window.addEventListener('keydown', (event) => {
    // Safari ends the composition first, and then tells of the Escape that gave it up: with the code of an input method.
    const isComposing = event.isComposing || event.keyCode === 229
    if (event.key !== 'Escape' || isComposing || event.defaultPrevented) return
    if (goBack()) event.preventDefault()
  })
}
