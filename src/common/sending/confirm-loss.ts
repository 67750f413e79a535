import { VarnelSendingText } from '../../text/groups/app/sending-text'
import { textNow } from '../../text/use-text'

/** Asked when the reader leaves something that they have changed and not saved. */
export async function confirmLoss(): Promise<boolean> {
  const { VarnelSheet } = await import('../../ui/sheets/varnel-sheet')
  const { leaveTitle, leaveMessage, leave, stay } = textNow(VarnelSendingText)
  const texts = { title: leaveTitle, message: leaveMessage, confirmLabel: leave, cancelLabel: stay }
  return (await VarnelSheet.confirm(texts)) === true
}
