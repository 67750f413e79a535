import { requireAccount } from '../../common/guest/guest-gate'
import { personalLibrarySession } from '../../common/own-books/personal-library-session'
import { findExisting } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { VarnelSearchWishText } from '../../text/groups/search/search-text'
import { textNow } from '../../text/use-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'

/** Leads on with a book that the reader has: to everybody, or to a library of their own where that is open to them. */
export async function openUpload(): Promise<void> {
  if (!requireAccount('bookWish')) return
  const ownBooks = findExisting(personalLibrarySession)?.catalogue.capabilities.peek()
  const target = ownBooks?.enabled ? await pickTarget() : 'public'
  if (target === 'public') void navigator.push('/create-center/publish-flow')
  if (target === 'personal') void navigator.push('/shelf/personal-library/import')
}

function pickTarget() {
  const text = textNow(VarnelSearchWishText)
  return VarnelSheet.options({
    title: text.uploadTitle,
    options: [
      { value: 'public', label: text.uploadPublic, description: text.uploadPublicHint },
      { value: 'personal', label: text.uploadPersonal, description: text.uploadPersonalHint },
    ],
    selected: null,
  })
}
