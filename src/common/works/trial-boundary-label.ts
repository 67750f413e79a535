import { ReaderAccessStatus, type ReaderTrialBoundary } from '../../api/reader/chapter/chapter-access'
import type { VarnelReaderText } from '../../text/groups/reader/reader-text'

/** How much of a work is free, in words; none where that is no question. */
export function readerTrialBoundaryLabel(
  text: VarnelReaderText,
  accessStatus: ReaderAccessStatus,
  boundary: ReaderTrialBoundary | null,
): string | null {
  const { mode, value } = boundary ?? {}
  if (accessStatus !== ReaderAccessStatus.trial || !value) return null
  if (mode === 'characters') return text.trialCharacters({ value })
  return mode === 'chapters' ? text.trialChapters(value) : null
}
