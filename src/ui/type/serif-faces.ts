export interface Face {
  readonly family: string
  /** The letters that the face is there for. */
  readonly letters: RegExp
  /** Makes the family known to the page; no letter is fetched by it yet. */
  readonly declare: () => Promise<unknown>
}

function face(family: string, scripts: readonly string[], declare: () => Promise<unknown>): Face {
  return { family, letters: new RegExp(`[${scripts.map((it) => `\\p{sc=${it}}`).join('')}]`, 'u'), declare }
}

const chineseAndJapanese = ['Han', 'Hiragana', 'Katakana', 'Latin']
const european = ['Latin', 'Greek', 'Cyrillic']
const naskh = face(
  'Noto Naskh Arabic Variable',
  ['Arabic', 'Latin'],
  () => import('@fontsource-variable/noto-naskh-arabic/wght.css'),
)

/** The serif faces by what they are for, sliced by character range, so that a page loads only what it shows. */
export const serifFaces = {
  VarnelSerifSc: face(
    'Noto Serif SC Variable',
    chineseAndJapanese,
    () => import('@fontsource-variable/noto-serif-sc/wght.css'),
  ),
  VarnelSerifTc: face(
    'Noto Serif TC Variable',
    chineseAndJapanese,
    () => import('@fontsource-variable/noto-serif-tc/wght.css'),
  ),
  VarnelSerifJa: face(
    'Noto Serif JP Variable',
    chineseAndJapanese,
    () => import('@fontsource-variable/noto-serif-jp/wght.css'),
  ),
  VarnelSerifKo: face(
    'Noto Serif KR Variable',
    ['Hangul', 'Latin'],
    () => import('@fontsource-variable/noto-serif-kr/wght.css'),
  ),
  VarnelSerifLatin: face('Source Serif 4 Variable', european, () =>
    Promise.all([
      import('@fontsource-variable/source-serif-4/wght.css'),
      import('@fontsource-variable/source-serif-4/wght-italic.css'),
    ]),
  ),
  VarnelSerifEbGaramond: face('EB Garamond Variable', european, () =>
    Promise.all([
      import('@fontsource-variable/eb-garamond/wght.css'),
      import('@fontsource-variable/eb-garamond/wght-italic.css'),
    ]),
  ),
  VarnelSerifTh: face(
    'Noto Serif Thai Variable',
    ['Thai', 'Latin'],
    () => import('@fontsource-variable/noto-serif-thai/wght.css'),
  ),
  VarnelSerifAr: naskh,
  VarnelSerifFa: naskh,
  VarnelSerifHe: face(
    'Noto Serif Hebrew Variable',
    ['Hebrew', 'Latin'],
    () => import('@fontsource-variable/noto-serif-hebrew/wght.css'),
  ),
  VarnelSerifHi: face(
    'Noto Serif Devanagari Variable',
    ['Devanagari', 'Latin'],
    () => import('@fontsource-variable/noto-serif-devanagari/wght.css'),
  ),
  VarnelSerifMy: face('Noto Serif Myanmar', ['Myanmar', 'Latin'], () => import('./burmese-face.css')),
  VarnelSerifKm: face(
    'Noto Serif Khmer Variable',
    ['Khmer', 'Latin'],
    () => import('@fontsource-variable/noto-serif-khmer/wght.css'),
  ),
  VarnelSerifLo: face(
    'Noto Serif Lao Variable',
    ['Lao', 'Latin'],
    () => import('@fontsource-variable/noto-serif-lao/wght.css'),
  ),
} satisfies Readonly<Record<string, Face>>

export type SerifFace = keyof typeof serifFaces
