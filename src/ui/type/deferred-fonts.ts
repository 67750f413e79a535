import { type ReadonlySignal, signal } from '@preact/signals'
import { serifFaces } from './serif-faces'
import { VarnelTypographyLocale } from './typography-locale'

/** How long a text waits for its letters before it is set in a stand-in. */
const patience = 1200

const arrivals = signal(0)
/** Rises at once, where `arrivals` takes a moment. */
let waits = 0

/** Ends when there is time for letters; null once it has. */
let held: Promise<unknown> | null = null

/** Letters come in many small files. Those that arrive within this time, in milliseconds, are reported together. */
const moment = 150
let isTelling = false
const watched = new WeakSet<FontFace>()

function tellOfArrival() {
  if (isTelling) return
  isTelling = true
  setTimeout(() => {
    isTelling = false
    arrivals.value++
  }, moment)
}

/** The browser itself tells only when the last face has come, which may be long after the others. */
function watchFaces() {
  for (const face of document.fonts) {
    if (face.status !== 'loading' || watched.has(face)) continue
    watched.add(face)
    face.loaded.then(tellOfArrival, () => {})
  }
}

/** A face that the device has is there before the browser has told that it began to load. */
function tellOfQuickFaces({ fontfaces }: FontFaceSetLoadEvent) {
  if (!fontfaces.every((face) => watched.has(face))) tellOfArrival()
}

if (typeof document !== 'undefined') {
  document.fonts.addEventListener('loading', watchFaces)
  document.fonts.addEventListener('loadingdone', tellOfQuickFaces)
}

/**
 * Letters that cannot be had, or not soon, hold nobody up. Returns whether all came in time; else the text has to be
 * measured again when they arrive.
 */
export async function waitForLetters(loads: readonly Promise<unknown>[]): Promise<boolean> {
  if (held) {
    void Promise.allSettled(loads)
    waits++
    return false
  }
  let isLate = false
  const late = new Promise((resolve) => setTimeout(resolve, patience)).then(() => {
    isLate = true
  })
  await Promise.race([Promise.allSettled(loads), late])
  waits++
  return !isLate
}

/** What a text takes of each face of a language. Figures and punctuation come from the first. */
function lettersByFace(tag: string, text: string) {
  let rest = [...new Set(text)]
  const faces = VarnelTypographyLocale.serifFaces(VarnelTypographyLocale.resolveTag(tag))
  return faces.flatMap((face, place) => {
    const { letters } = serifFaces[face]
    const isOwn = (character: string) => letters.test(character) || (place === 0 && !/\p{L}/u.test(character))
    const own = rest.filter(isOwn).join('')
    rest = rest.filter((character) => !isOwn(character))
    return own ? [{ ...serifFaces[face], own }] : []
  })
}

async function loadLetters(tag: string, text: string, style: 'normal' | 'italic') {
  // The first face also tells how high a line is, by its x.
  const loads = lettersByFace(tag, `x${text}`).map(async ({ family, own, declare }) => {
    await held
    await declare()
    const letters = document.fonts.load(`${style} 16px "${family}"`, own)
    watchFaces()
    return letters
  })
  await Promise.allSettled(loads)
}

interface Font {
  /** As CSS writes it. */
  readonly fontFamily: string
  readonly fontWeight?: number
  readonly italic?: boolean
  readonly locale: string
}

/** Texts that lack no letter, as long as no further faces are made known. */
const whole = new Set<string>()
let knownFaces = 0

function hasLetters({ fontFamily, fontWeight = 400, italic, locale }: Font, text: string): boolean {
  const key = [fontFamily, fontWeight, italic, locale, text].join()
  if (whole.has(key)) return true
  const first = fontFamily.split(',')[0]!
  const needed = lettersByFace(locale, text).map(({ family, own }) => [`"${family}"`, own] as const)
  const isThere = [[first, text] as const, ...needed].every(([family, own]) =>
    document.fonts.check(`${italic ? 'italic ' : ''}${fontWeight} 16px ${family}`, own),
  )
  if (isThere) whole.add(key)
  return isThere
}

/** The serif faces arrive slice by slice, when a text first needs them. */
export const VarnelWebDeferredFonts = {
  /**
   * For a start on a slow line, where the first words can't wait for their letters: until then all texts are set in stand-ins,
   * and no letter is fetched.
   */
  holdUntil(moment: Promise<unknown>): void {
    held = moment.finally(() => {
      held = null
    })
  },

  /** Ends when letters may be fetched. */
  get released(): Promise<unknown> {
    return held ?? Promise.resolve()
  },

  /** Rises whenever letters have arrived: whoever measured text reads it, and measures again. */
  get arrivals(): ReadonlySignal<number> {
    return arrivals
  },

  /** Another number whenever what was measured may have had stand-ins for its letters. */
  get stage(): number {
    return arrivals.peek() + waits
  },

  /**
   * Changes whenever a text may have become wider or narrower. Once all its letters are there, the arrival of others changes
   * nothing.
   */
  lettersOf(font: Font, text: string): string {
    if (typeof document === 'undefined') return ''
    const { size } = document.fonts
    if (size !== knownFaces) whole.clear()
    knownFaces = size
    return `${size} ${hasLetters(font, text) || VarnelWebDeferredFonts.stage}`
  },

  /**
   * To be awaited before a text is measured. It takes the very text that will be shown, and what of it in italics,
   * since only that tells which slices are needed. Returns whether all came in time.
   */
  ensureForLocaleTag(tag: string, text: string, italics = ''): Promise<boolean> {
    return waitForLetters([loadLetters(tag, text, 'normal'), loadLetters(tag, italics, 'italic')])
  },
}
