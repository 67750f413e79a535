import { backendMessageOr } from '../../net/backend-api-error'
import type { Sent } from '../../net/sent'
import { VarnelSendingText } from '../../text/groups/app/sending-text'
import { textNow } from '../../text/use-text'

/** What the reader has to hear of a change; null when it has arrived. `refused` is said where the server has no words. */
export function sentWords(sent: Sent<unknown>, refused: string): string | null {
  if (sent.end === 'done') return null
  return sent.end === 'unknown' ? textNow(VarnelSendingText).unsure : backendMessageOr(sent.failure, refused)
}
