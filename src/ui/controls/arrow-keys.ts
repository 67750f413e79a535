/** For the `onKeyDown` of a row or list of choices: the arrow keys go from one to the next, as they are drawn. */
export function moveFocusByArrows(event: KeyboardEvent) {
  const group = event.currentTarget as HTMLElement
  const isMirrored = getComputedStyle(group).direction === 'rtl'
  const steps: Partial<Record<string, number>> = {
    ArrowUp: -1,
    ArrowDown: 1,
    ArrowLeft: isMirrored ? 1 : -1,
    ArrowRight: isMirrored ? -1 : 1,
  }
  const step = steps[event.key]
  const choices = [...group.querySelectorAll<HTMLElement>('button:enabled')]
  const place = choices.indexOf(document.activeElement as HTMLElement)
  if (!step || place < 0) return
  event.preventDefault()
  choices.at((place + step) % choices.length)?.focus()
}
