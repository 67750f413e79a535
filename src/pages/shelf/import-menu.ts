import { personalLibrarySession } from '../../common/own-books/personal-library-session'
import { Sending } from '../../common/sending/sending'
import { find } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { VarnelShelfPageText } from '../../text/groups/shelf/shelf-text'
import { textNow } from '../../text/use-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { shareTokenIn } from './share-token'
import type { ShelfController } from './shelf-controller'
import { sendText } from './text-sheet'

/** The ways in which a book of one's own comes onto the shelf: from a file, or from a friend. */
export async function openImportMenu(controller: ShelfController): Promise<void> {
  const text = textNow(PersonalLibraryText)
  if (!find(personalLibrarySession).isSharingEnabled.peek()) return controller.openImport()
  const bring = await VarnelSheet.options<() => Promise<void>>({
    title: textNow(VarnelShelfPageText).importAction,
    selected: null,
    options: [
      { label: text.shareImportFile, value: () => controller.openImport() },
      { label: text.shareAcceptEntry, description: text.shareAcceptEntryHint, value: () => acceptShare(controller) },
    ],
  })
  await bring?.()
}

/** By the server's word for it. */
const refusals: Readonly<Record<string, 'shareInviteInvalid' | 'shareLimitReached'>> = {
  personal_library_share_invite_invalid: 'shareInviteInvalid',
  personal_library_share_limit_reached: 'shareLimitReached',
}

async function acceptShare(controller: ShelfController): Promise<void> {
  const text = textNow(PersonalLibraryText)
  const { acceptShareInvite } = find(personalLibrarySession)
  const detail = await sendText({
    title: text.shareAcceptTitle,
    body: text.shareAcceptBody,
    hint: text.shareAcceptHint,
    lines: 3,
    submitLabel: text.shareAcceptSubmit,
    sending: new Sending('ShelfController', {
      send: (written: string) => acceptShareInvite(shareTokenIn(written)),
      failed: () => textNow(PersonalLibraryText).actionFailed,
      explain: (failure) => {
        const refusal = failure instanceof BackendApiError ? refusals[failure.code] : undefined
        return refusal ? textNow(PersonalLibraryText)[refusal] : null
      },
    }),
    keyPrefix: 'personal-library-accept',
  })
  if (!detail?.book.bookId) return
  VarnelToast.show(text.shareAccepted)
  await controller.openDetail({ id: detail.book.bookId, own: detail.book })
}
