/*
 * Copies text to the clipboard and shows a toast only after that has worked.
 */
import { developerLog } from '../../../core/developer-log'
import { ClipboardFailure, copyText } from '../../../platform/clipboard'
import { VarnelReaderHighlightText } from '../../../text/groups/reader/highlight-text'
import { textNow } from '../../../text/use-text'
import { VarnelToast } from '../../../ui/toast/varnel-toast'

/** Says that words were copied once they are. */
export async function copyReaderText(text: string): Promise<void> {
  if (text === '') return
  try {
    await copyText(text)
  } catch (thrown) {
    // A clipboard failure is logged and ends quietly without the toast; anything else goes on to
    // the caller.
    if (!(thrown instanceof ClipboardFailure)) throw thrown
    developerLog('ReaderSelectionScope', 'Copy selection failed', thrown)
    return
  }
  VarnelToast.show(textNow(VarnelReaderHighlightText).copied)
}
