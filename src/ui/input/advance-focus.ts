/** From one field to the next of the page or sheet in front; behind the last one the keyboard goes. */
export function advanceFocus(from: HTMLElement): void {
  const fields = [...document.querySelectorAll<HTMLElement>('input:enabled, textarea:enabled')]
  const within = fields.filter((field) => !field.closest('[inert]'))
  const next = within[within.indexOf(from) + 1]
  if (next) next.focus()
  else from.blur()
}
