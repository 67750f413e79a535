import { deleteOwnBook } from '../../../common/own-books/delete-book'
import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import { openBookSharing } from '../../../common/own-books/share-sheet'
import { bookshelfSession } from '../../../common/shelf/bookshelf-session'
import { find } from '../../../core/registry'
import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { VarnelShelfPageText } from '../../../text/groups/shelf/shelf-text'
import { textNow } from '../../../text/use-text'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import type { ShelfController } from '../shelf-controller'
import { renameBook } from './rename-sheet'
import type { ShelfBookEntry } from './shelf-books'

/** What a long press on a book offers. */
export async function offerBook(controller: ShelfController, entry: ShelfBookEntry): Promise<void> {
  const text = textNow(VarnelShelfPageText)
  const own = textNow(PersonalLibraryText)
  const choose = await VarnelSheet.options<() => Promise<void>>({
    title: entry.title,
    selected: null,
    options: [
      { label: text.continueReading, value: () => controller.openBook(entry) },
      { label: entry.own ? own.detailTitle : text.bookDetail, value: () => controller.openDetail(entry, entry) },
      ...(entry.own?.isOwner
        ? [
            ...(find(personalLibrarySession).isSharingEnabled.peek()
              ? [{ label: own.shareEntry, value: () => openBookSharing(entry.id, entry.title) }]
              : []),
            { label: own.rename, value: () => renameBook(entry) },
            { label: own.delete, value: async () => void (await deleteOwnBook(entry.id, entry.title)) },
          ]
        : []),
      ...(entry.own ? [] : [{ label: text.unsubscribe, value: () => confirmRemoval(entry) }]),
    ],
  })
  await choose?.()
}

async function confirmRemoval({ id, title }: ShelfBookEntry): Promise<void> {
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
  const isGone = await find(bookshelfSession).removeAll([id])
  VarnelToast.show(isGone ? text.unsubscribed : actionFailed)
}
