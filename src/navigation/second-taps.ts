/** How long a double tap takes at most, in milliseconds, and how far apart its halves fall, in pixels. */
const longest = 300
const widest = 40

/**
 * The second half of a double tap was meant for what was there at the first. It must not hit what has opened or come to
 * light since. Returns a function that stops listening.
 */
export function dropSecondTaps(host: HTMLElement, top: () => unknown): () => void {
  let first: { readonly click: MouseEvent; readonly top: unknown } | null = null

  const isStray = (event: MouseEvent) => first !== null && first.top !== top() && isSecond(first.click, event)

  const onClick = (click: MouseEvent) => {
    // Keyboards and screen readers press things as well, but at no place.
    if (click.detail === 0) return
    if (isStray(click)) {
      click.preventDefault()
      click.stopPropagation()
    } else first = { click, top: top() }
  }
  // Firefox would select the words that have come to light.
  const onPress = (press: MouseEvent) => {
    if (isStray(press)) press.preventDefault()
  }
  host.addEventListener('mousedown', onPress, true)
  host.addEventListener('click', onClick, true)
  return () => {
    host.removeEventListener('mousedown', onPress, true)
    host.removeEventListener('click', onClick, true)
  }
}

const isSecond = (first: MouseEvent, click: MouseEvent) =>
  click.timeStamp - first.timeStamp < longest &&
  Math.hypot(click.clientX - first.clientX, click.clientY - first.clientY) < widest
