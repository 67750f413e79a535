import { authorPublishApi } from '../../api/publishing/author-publish-api'
import { sameAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'
import { sendOnce } from '../../net/sent'
import { pendingSummaries } from './pending-part-store'

/** Gives new works the summaries that could not be sent with them, as far as their author may change them by now. */
export async function sendPendingSummaries(): Promise<void> {
  const isSameAccount = sameAccount()
  for (const [workId, summary] of pendingSummaries.all()) {
    const sent = await sendOnce(() => find(authorPublishApi).syncSummary(workId, summary))
    if (!isSameAccount()) return
    const isOver = sent.end === 'done' ? sent.answer : sent.failure instanceof BackendApiError && sent.failure.isGone
    if (isOver) pendingSummaries.remove(workId, (kept) => kept === summary)
  }
}
