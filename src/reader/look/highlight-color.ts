/** The colours of highlights, the same in every theme. */
export const readerHighlightColors = {
  yellow: '#f2c94c',
  green: '#7bc67e',
  blue: '#6fa8dc',
  pink: '#f29bb8',
  purple: '#b39ddb',
} as const
export type ReaderHighlightColor = keyof typeof readerHighlightColors

/** A highlight without a colour, or with one this client doesn't know, is yellow. */
export const readerHighlightHue = (colorKey: string | null): string =>
  colorKey !== null && Object.hasOwn(readerHighlightColors, colorKey)
    ? readerHighlightColors[colorKey as ReaderHighlightColor]
    : readerHighlightColors.yellow

/** For a whole paragraph: faint enough to read through. */
export const readerHighlightParagraphTint = (colorKey: string | null): string => `${readerHighlightHue(colorKey)}24`
