import { type ReadonlySignal, signal } from '@preact/signals'

const query = typeof matchMedia === 'function' ? matchMedia('(prefers-reduced-motion: reduce)') : null
const reduced = signal(query?.matches ?? false)
query?.addEventListener('change', () => {
  reduced.value = query.matches
})

/** Whether the reader asked the device for less motion; changes live. */
export const reducedMotion: ReadonlySignal<boolean> = reduced
