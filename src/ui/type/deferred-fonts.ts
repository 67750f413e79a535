import { type ReadonlySignal, signal } from '@preact/signals'
import { serifFaces } from './serif-faces'
import { VarnelTypographyLocale } from './typography-locale'

/** How long a text waits for its letters before it is set in a stand-in. */
const patience = 1200

const arrivals = signal(0)

if (typeof document !== 'undefined') {
  document.fonts.addEventListener('loadingdone', ({ fontfaces }) => {
    if (fontfaces.length > 0) arrivals.value++
  })
}

/** Letters that cannot be had, or not soon, hold nobody up. */
export const waitForLetters = (loads: readonly Promise<unknown>[]): Promise<unknown> =>
  Promise.race([Promise.allSettled(loads), new Promise((resolve) => setTimeout(resolve, patience))])

/** Fetches what a text needs of each face. Figures and punctuation come from the first. */
async function loadLetters(tag: string, text: string, style: 'normal' | 'italic') {
  let rest = [...new Set(text)]
  const loads: Promise<unknown>[] = []
  const faces = VarnelTypographyLocale.serifFaces(VarnelTypographyLocale.resolveTag(tag))
  for (const [place, face] of faces.entries()) {
    const { family, letters, declare } = serifFaces[face]
    const isOwn = (character: string) => letters.test(character) || (place === 0 && !/\p{L}/u.test(character))
    const own = rest.filter(isOwn).join('')
    rest = rest.filter((character) => !isOwn(character))
    if (own) loads.push(declare().then(() => document.fonts.load(`${style} 16px "${family}"`, own)))
  }
  await Promise.allSettled(loads)
}

/** The serif faces arrive slice by slice, when a text first needs them. */
export const VarnelWebDeferredFonts = {
  /** Rises whenever letters have arrived: whoever measured text reads it, and measures again. */
  get arrivals(): ReadonlySignal<number> {
    return arrivals
  },

  /**
   * To be awaited before a text is measured. It takes the very text that will be shown, and what of it in italics,
   * since only that tells which slices are needed.
   */
  async ensureForLocaleTag(tag: string, text: string, italics = ''): Promise<void> {
    await waitForLetters([loadLetters(tag, text, 'normal'), loadLetters(tag, italics, 'italic')])
  },
}
