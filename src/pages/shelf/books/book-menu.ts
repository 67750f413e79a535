import { bookshelfSession } from '../../../common/shelf/bookshelf-session'
import { find } from '../../../core/registry'
import { PersonalLibraryText } from '../../../text/groups/library/personal-library-text'
import { VarnelShelfPageText } from '../../../text/groups/shelf/shelf-text'
import { textNow } from '../../../text/use-text'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import type { ShelfController } from '../shelf-controller'
import type { ShelfBookEntry } from './shelf-books'

/** What a long press on a book offers. */
export async function offerBook(controller: ShelfController, { id, title }: ShelfBookEntry): Promise<void> {
  const text = textNow(VarnelShelfPageText)
  const choose = await VarnelSheet.options<() => Promise<void>>({
    title,
    selected: null,
    options: [
      { label: text.continueReading, value: () => controller.openBook(id) },
      { label: text.bookDetail, value: () => controller.openDetail(id) },
      { label: text.unsubscribe, value: () => confirmRemoval(id, title) },
    ],
  })
  await choose?.()
}

async function confirmRemoval(workId: string, title: string): Promise<void> {
  const text = textNow(VarnelShelfPageText)
  const { cancel, actionFailed } = textNow(PersonalLibraryText)
  const isSure = await VarnelSheet.confirm({
    title: text.unsubscribeConfirmTitle({ title }),
    message: text.unsubscribeConfirmMessage,
    confirmLabel: text.unsubscribe,
    cancelLabel: cancel,
    danger: true,
  })
  if (!isSure) return
  const isGone = await find(bookshelfSession).removeAll([workId])
  VarnelToast.show(isGone ? text.unsubscribed : actionFailed)
}
