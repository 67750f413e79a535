import type { ReaderInlineStyleSpan } from '../../../api/reader/chapter/inline-style-span'
import { VarnelLocaleTag } from '../../../text/locale-tag'
import type { TextStyle } from '../../look/text-style'
import { readerNumericScript } from './numeric-script'
import { readerLetterformFace, readerSourceTypeface } from './source-typefaces'

type Mutable<T> = { -readonly [K in keyof T]: T[K] }

const letterforms: ReadonlyMap<string | null, string> = new Map([
  ['discretionary_ligature', '"dlig" 1'],
  ['historical_ligature', '"hlig" 1'],
  ['no_ligature', '"liga" 0'],
])

/**
 * How the spans that cover a run change its text; only what one of them sets, and none when nothing is set. A later
 * span wins over an earlier one. `sourceText` is the run's text.
 */
export function readerInlineMetricStyleFor(
  spans: readonly ReaderInlineStyleSpan[],
  paragraphStyle: TextStyle,
  sourceText = '',
): TextStyle | null {
  const size = paragraphStyle.fontSize ?? 16
  const style: Mutable<TextStyle> = {}
  const features: string[] = []
  let face: string | null = null
  let locale: string | null = null
  let wantsLetterforms = false

  for (const { kind, value } of spans) {
    switch (kind) {
      case 'italic':
      case 'emphasis':
        style.italic = true
        break
      case 'bold':
        style.fontWeight = 700
        break
      case 'sup':
      case 'sub':
        if (readerNumericScript(sourceText, kind) !== sourceText) break
        features.push(`"${kind}s" 1`)
        style.fontSize = 0.75 * size
        break
      case 'small_caps':
        style.smallCapitals = true
        break
      case 'caps':
        features.push('"case" 1')
        break
      case 'underline':
      case 'abbreviation':
      case 'gaiji_note':
        style.underline = {}
        break
      case 'source_link':
        style.color = 'var(--reader-accent)'
        style.underline = {}
        break
      case 'color':
        if (value !== null && /^#[0-9a-f]{6}$/i.test(value)) style.color = value
        break
      case 'tracking': {
        const tracking = numberWithin(value, -0.2, 0.5)
        if (tracking !== null) style.letterSpacing = tracking * size
        break
      }
      case 'relative_size': {
        const factor = numberWithin(value, 0.5, 2)
        if (factor !== null) style.fontSize = factor * size
        break
      }
      case 'typeface':
        face = readerSourceTypeface(value)?.family ?? null
        break
      case 'language':
        locale = value === null ? null : VarnelLocaleTag.toLocale(VarnelLocaleTag.parse(value))
        break
      case 'letterform':
        features.push(letterforms.get(value) ?? '"liga" 1')
        wantsLetterforms = true
        break
      case 'drop_cap':
        style.fontSize = 1.75 * size
        style.fontWeight = 600
        break
    }
  }

  // Old ligatures exist in this face only.
  if (wantsLetterforms) face ??= readerLetterformFace.family
  if (face !== null) style.fontFamily = [face, paragraphStyle.fontFamily].filter(Boolean).join(', ')
  if (locale !== null) style.locale = locale
  if (features.length > 0) style.fontFeatures = features
  return Object.keys(style).length > 0 ? style : null
}

function numberWithin(value: string | null, min: number, max: number): number | null {
  const number = value === null ? Number.NaN : Number(value)
  return number >= min && number <= max ? number : null
}
