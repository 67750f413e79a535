import { ReaderHighlight } from '../../api/reader/highlight'

/** A highlight over several paragraphs comes as one record for each. For lists they are one again, where the first stood. */
export function mergeHighlightGroups(highlights: readonly ReaderHighlight[]): readonly ReaderHighlight[] {
  const groups = new Map<string, [ReaderHighlight, ...ReaderHighlight[]]>()
  for (const highlight of highlights) {
    const key = highlight.groupId ? `group:${highlight.groupId}` : highlight.highlightId
    const group = groups.get(key)
    if (group) group.push(highlight)
    else groups.set(key, [highlight])
  }
  return [...groups.values()].map((group) => (group.length === 1 ? group[0] : merged(group)))
}

function merged(group: readonly [ReaderHighlight, ...ReaderHighlight[]]): ReaderHighlight {
  const inOrder = group.toSorted(
    (a, b) => a.paragraphIndex - b.paragraphIndex || a.selectionStartOffset - b.selectionStartOffset,
  )
  const times = group.flatMap(({ createdAt }) => createdAt?.getTime() ?? [])
  return ReaderHighlight.with(group[0], {
    selectedText: inOrder.map(({ selectedText }) => selectedText).join('\n'),
    noteBody: inOrder.find(({ hasNote }) => hasNote)?.noteBody ?? '',
    createdAt: times.length > 0 ? new Date(Math.min(...times)) : null,
  })
}
