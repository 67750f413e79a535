import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import { Sending } from '../../../common/sending/sending'
import { find } from '../../../core/registry'
import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { textNow } from '../../../text/use-text'
import { sendText } from '../text-sheet'
import type { ShelfBookEntry } from './shelf-books'

/** Lets the reader give a book of their own another title. */
export async function renameBook({ id, title }: ShelfBookEntry): Promise<void> {
  const text = textNow(PersonalLibraryText)
  const { renameBook } = find(personalLibrarySession)
  await sendText({
    title: text.rename,
    initial: title,
    maxLength: 500,
    submitLabel: text.save,
    required: text.titleRequired,
    sending: new Sending('ShelfController', {
      send: (newTitle: string) => renameBook(id, newTitle),
      failed: () => textNow(PersonalLibraryText).actionFailed,
    }),
    keyPrefix: 'personal-library-rename',
  })
}
