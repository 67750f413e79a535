/** Parts texts into characters as readers see them: an emoji or an accented letter may be several in the text. */
export const graphemes = new Intl.Segmenter(undefined, { granularity: 'grapheme' })

export const graphemesOf = (text: string): readonly string[] =>
  Array.from(graphemes.segment(text), ({ segment }) => segment)

export const firstGrapheme = (text: string): string => graphemes.segment(text).containing(0)?.segment ?? ''
