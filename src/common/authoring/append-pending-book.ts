import { chapterBatch } from '../../api/publishing/author-import'
import { authorImportApi } from '../../api/publishing/author-import-api'
import { sameAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'
import { type Sent, sendAgain, sendOnce } from '../../net/sent'
import { type PendingBookAppend, pendingBookAppends } from './pending-part-store'

/** The server has forgotten the book: its file has to be chosen again. */
export const isBookGone = (failure: unknown): boolean => failure instanceof BackendApiError && failure.isGone

/**
 * Gives a work the chapters of a book that it is still to get: once, however often this is called, also after a restart.
 * Null when there are none. Nothing is sent that the device can't keep. What isn't done stays, marked when the book is gone.
 */
export async function appendPendingBook(workId: string): Promise<Sent<void> | null> {
  const pending = pendingBookAppends.of(workId)
  if (!pending || pending.expired) return null
  const isSameAccount = sameAccount()
  const isIt = ({ key }: PendingBookAppend) => key === pending.key
  const saved = await sendOnce(pendingBookAppends.saved)
  if (saved.end !== 'done') return { end: 'refused', failure: saved.failure }
  const batch = chapterBatch(pending.sessionId, pending.chapters)
  const sent = await sendAgain(() => find(authorImportApi).appendBatch(workId, batch, pending.key), true)
  const present = isSameAccount() && pendingBookAppends.of(workId)
  if (!present || !isIt(present)) return sent
  if (sent.end === 'done') pendingBookAppends.remove(workId, isIt)
  else if (isBookGone(sent.failure)) pendingBookAppends.save(workId, { ...present, expired: true })
  return sent
}
