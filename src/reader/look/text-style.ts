/**
 * How a run of text looks. What a style leaves out comes from the text around it.
 * Lengths are pixels before the device's text scale is applied.
 */
export interface TextStyle {
  readonly fontSize?: number
  /** As a multiple of the font size. */
  readonly lineHeight?: number
  /** A font-family list as CSS writes it. */
  readonly fontFamily?: string
  readonly fontWeight?: number
  readonly italic?: boolean
  readonly letterSpacing?: number
  /** OpenType settings as CSS writes them, such as `"dlig" 1`. */
  readonly fontFeatures?: readonly string[]
  /** Made from large ones where the face has none. */
  readonly smallCapitals?: boolean
  /** Language tag, for the shapes of letters and the rules of line breaking. */
  readonly locale?: string
  /** Raises (or, below 0, lowers) the text; the line makes room for it. */
  readonly baselineShift?: number

  // What follows only paints: a change of it never moves a line.
  readonly color?: string
  readonly background?: string
  readonly underline?: { readonly color?: string; readonly style?: 'solid' | 'dotted' }
  /** A text-shadow as CSS writes it. */
  readonly shadow?: string
}

export type TextDirection = 'ltr' | 'rtl'
export type TextAlign = 'start' | 'end' | 'center' | 'justify'
