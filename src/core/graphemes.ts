const segmenter = new Intl.Segmenter(undefined, { granularity: 'grapheme' })

/** A text's characters as readers see them. */
export const graphemesOf = (text: string): readonly string[] =>
  Array.from(segmenter.segment(text), ({ segment }) => segment)

export const firstGrapheme = (text: string): string => segmenter.segment(text).containing(0)?.segment ?? ''
