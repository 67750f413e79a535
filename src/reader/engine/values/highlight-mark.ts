/** What a page draws for a highlight: a coloured range of one paragraph, or a tint of all of it. */
export interface ReaderHighlightMark {
  readonly id: string
  readonly paragraphIndex: number
  /** Source offsets; both 0 for a whole paragraph. */
  readonly start: number
  readonly end: number
  readonly colorKey: string | null
  readonly hasNote: boolean
  /** The highlight was made in another language, so its words can't be found in this text. */
  readonly wholeParagraph: boolean
}

/** The hit of a search is drawn as a highlight, but nothing opens when it is tapped. */
const searchFocusId = '_search_focus'

export const ReaderHighlightMark = {
  searchFocus: (paragraphIndex: number, start: number, end: number): ReaderHighlightMark => ({
    id: searchFocusId,
    paragraphIndex,
    start,
    end,
    colorKey: 'yellow',
    hasNote: false,
    wholeParagraph: false,
  }),

  isTappable: (mark: ReaderHighlightMark): boolean => mark.id !== searchFocusId,
}
