import { VarnelWebDeferredFonts } from '../../../ui/type/deferred-fonts'
import { VarnelTypographyState } from '../../../ui/type/typography-state'
import type { TextStyle } from '../../look/text-style'

interface Measured<T> {
  readonly value: T
  /** What was known of its letters, and when that was last looked up. */
  readonly letters: string
  stage: number
}

/** Remembers what was measured of texts, until letters arrive that may have taken other room in their stand-in. */
export class MeasureMemo<T> {
  private readonly values = new Map<string, Measured<T>>()

  constructor(private readonly size: number) {}

  get(key: string, text: string, style: TextStyle): T | undefined {
    const known = this.values.get(key)
    if (!known) return undefined
    const { stage } = VarnelWebDeferredFonts
    if (known.stage !== stage && known.letters !== lettersOf(text, style)) return undefined
    known.stage = stage
    return known.value
  }

  set(key: string, text: string, style: TextStyle, value: T) {
    if (this.values.size >= this.size) this.values.clear()
    this.values.set(key, { value, letters: lettersOf(text, style), stage: VarnelWebDeferredFonts.stage })
  }
}

function lettersOf(text: string, style: TextStyle): string {
  const { locale } = VarnelTypographyState.locale.peek()
  const { fontFamily = 'var(--ui-face)' } = style
  if (!fontFamily.startsWith('var(')) return VarnelWebDeferredFonts.lettersOf({ locale, ...style, fontFamily }, text)
  const lent = VarnelTypographyState.lentFace
  if (!lent) return ''
  const letters = text.replace(/\p{L}/gu, (letter) => (lent.letters.test(letter) ? letter : ''))
  return VarnelWebDeferredFonts.lettersOf({ ...style, fontFamily: `"${lent.family}"`, locale }, letters)
}
