import type { ReaderHighlight } from '../../../api/reader/highlight'

/** A line in the list of a book's highlights: all that one selection marked. */
export interface ReaderHighlightEntry {
  /** The first of the group in reading order. */
  readonly highlight: ReaderHighlight
  readonly text: string
  readonly note: string
  readonly chapterLabel: string
}

export const ReaderHighlightEntry = {
  /** The marked words are no longer in the text. */
  isOrphaned: (entry: ReaderHighlightEntry): boolean => entry.highlight.anchorStatus === 'orphaned',
}

/**
 * The highlights of one book in reading order. The callbacks tell a chapter's label and its position in the book;
 * chapters without a position come last.
 */
export function readerHighlightEntriesOf(
  highlights: readonly ReaderHighlight[],
  labelOf: (containerId: string) => string,
  orderOf: (containerId: string) => number | null,
): readonly ReaderHighlightEntry[] {
  const groups = new Map<string, ReaderHighlight[]>()
  for (const highlight of highlights) {
    const key = highlight.groupId ?? highlight.highlightId
    const group = groups.get(key)
    if (group) group.push(highlight)
    else groups.set(key, [highlight])
  }
  return [...groups.values()]
    .map((group) => entryOf(group, labelOf))
    .map((entry) => ({ entry, order: orderOf(entry.highlight.containerId) ?? Number.MAX_VALUE }))
    .sort((a, b) => a.order - b.order || byPlace(a.entry.highlight, b.entry.highlight))
    .map(({ entry }) => entry)
}

function entryOf(group: readonly ReaderHighlight[], labelOf: (containerId: string) => string): ReaderHighlightEntry {
  const members = group.toSorted(byPlace)
  const highlight = members[0]!
  return {
    highlight,
    text: members.map((member) => member.selectedText).join('\n'),
    note: members.find(({ hasNote }) => hasNote)?.noteBody ?? '',
    chapterLabel: labelOf(highlight.containerId),
  }
}

const byPlace = (a: ReaderHighlight, b: ReaderHighlight) =>
  a.paragraphIndex - b.paragraphIndex || a.selectionStartOffset - b.selectionStartOffset
