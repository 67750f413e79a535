// Marks what is under the finger, for the look of `VarnelPressable`. The browser's own `:active` comes late on touch
// screens, since the browser first waits whether the touch becomes a scroll.

let pressed: Element | null = null

function release() {
  pressed?.removeAttribute('data-pressed')
  pressed = null
}

function press({ target, button, isPrimary }: PointerEvent) {
  release()
  if (!isPrimary || button !== 0 || !(target instanceof Element)) return
  pressed = target.closest('[data-pressable]')
  if (pressed?.ariaDisabled !== 'true') pressed?.setAttribute('data-pressed', '')
}

if (typeof document !== 'undefined') {
  document.addEventListener('pointerdown', press, { capture: true, passive: true })
  for (const end of ['pointerup', 'pointercancel'] as const) document.addEventListener(end, release, { capture: true })
}

/** To be spread on an element that shows that it is pressed; the build would drop a file that is only imported. */
export const pressable = { 'data-pressable': true }
