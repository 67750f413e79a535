import { find } from '../../core/registry'
import { backendMessageOr } from '../../net/backend-api-error'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { textNow } from '../../text/use-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { personalLibrarySession } from './personal-library-session'

/** Asks the reader, then deletes one of their own books; `onSure` is called in between. True when it is gone. */
export async function deleteOwnBook(bookId: string, title: string, onSure = () => {}): Promise<boolean> {
  const text = textNow(PersonalLibraryText)
  const isSure = await VarnelSheet.confirm({
    title: text.deleteConfirmTitle({ title }),
    message: text.deleteConfirmMessage,
    confirmLabel: text.delete,
    cancelLabel: text.cancel,
    danger: true,
  })
  if (!isSure) return false
  onSure()
  const failure = await find(personalLibrarySession).deleteBook(bookId)
  VarnelToast.show(failure ? backendMessageOr(failure, text.actionFailed) : text.deleted)
  return !failure
}
