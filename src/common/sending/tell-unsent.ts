import { onChange } from '../../core/on-change'
import { VarnelSendingText } from '../../text/groups/app/sending-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { Sending } from './sending'

/** For who leaves the place where they wrote while it is on its way: tells when it wasn't sent, and leads back. */
export function tellUnsent(sending: Pick<Sending<never, unknown>, 'isBusy' | 'words'>, goBack: () => void): void {
  if (!sending.isBusy.peek()) return
  const stop = onChange(
    () => sending.isBusy.value,
    () => {
      stop()
      const { words } = sending
      if (words) VarnelToast.show(words, { label: textNow(VarnelSendingText).show, onTap: goBack })
    },
  )
}
