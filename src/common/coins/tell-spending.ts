import { coinSpendErrorMessage } from '../../api/coins/reader-coins-api'
import type { Sent } from '../../net/sent'
import { VarnelSendingText } from '../../text/groups/app/sending-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'

/** Tells how a payment has ended that no page waits for any more. */
export function tellSpending<T>(sent: Sent<T>, done: (answer: T) => string, failed: string): void {
  if (sent.end === 'done') VarnelToast.show(done(sent.answer))
  else if (sent.end === 'refused') VarnelToast.show(coinSpendErrorMessage(sent.failure, failed))
  else VarnelToast.show(textNow(VarnelSendingText).givenUp)
}
