import { serifFaces } from '../../../ui/type/serif-faces'

export interface ReaderSourceTypeface {
  /** As a style names it; the paragraph's own face follows, for letters that this one hasn't. */
  readonly family: string
  /** Makes the family known to the page. The device's own faces need none. */
  readonly declare?: () => Promise<unknown>
}

const { family, declare } = serifFaces.VarnelSerifEbGaramond

/** Small capitals and old ligatures exist in this face only. */
export const readerLetterformFace: ReaderSourceTypeface = { family: `"${family}"`, declare }

const sansSerif: ReaderSourceTypeface = { family: 'sans-serif' }

const typefaces: ReadonlyMap<string | null, ReaderSourceTypeface> = new Map([
  ['monospace', { family: 'monospace' }],
  ['serif', readerLetterformFace],
  ['sans_serif', sansSerif],
  ['sans-serif', sansSerif],
  [
    'cursive',
    { family: '"Dancing Script Variable"', declare: () => import('@fontsource-variable/dancing-script/wght.css') },
  ],
  ['blackletter', { family: '"UnifrakturMaguntia"', declare: () => import('@fontsource/unifrakturmaguntia/400.css') }],
])

/** The face that a source edition asks for by this name. */
export const readerSourceTypeface = (name: string | null): ReaderSourceTypeface | null => typefaces.get(name) ?? null
