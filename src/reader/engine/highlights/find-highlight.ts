import type { ReaderHighlight } from '../../../api/reader/highlight'

/** The highlight of an id. An id from before the server knew the highlight leads on to the record that took its place. */
export function findReaderHighlight(highlights: readonly ReaderHighlight[], id: string): ReaderHighlight | null {
  return (
    highlights.find(({ highlightId }) => highlightId === id) ??
    highlights.find(({ clientId }) => clientId !== null && id === `local:${clientId}`) ??
    null
  )
}
