import { type ReadonlySignal, signal } from '@preact/signals'

const height = signal(0)
const viewport = typeof visualViewport === 'undefined' ? null : visualViewport

/** What is left of the page below the part that can be seen. A page moved up or zoomed by the reader hides less of it. */
function measure() {
  if (!viewport) return
  height.value = Math.max(0, Math.round(innerHeight - viewport.height * viewport.scale - viewport.offsetTop))
}

viewport?.addEventListener('resize', measure)
viewport?.addEventListener('scroll', measure)

/** How much of the page's lower end lies under the on-screen keyboard, in pixels. */
export const keyboardHeight: ReadonlySignal<number> = height
