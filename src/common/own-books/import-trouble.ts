import type { PersonalLibraryImport } from '../../api/own-books/library-import'
import { BackendApiError, backendMessageOr } from '../../net/backend-api-error'
import type { Failure } from '../../platform/failure'
import type { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'

export interface KnownImport extends PersonalLibraryImport {
  /** Why the server has made no book of it although it could read the file. */
  readonly refusal: Failure | null
}

/** The book that was made of the same file before, when that is why the server refuses. */
export const duplicateOf = (refusal: Failure | null): string | null =>
  refusal instanceof BackendApiError && refusal.code === 'personal_library_duplicate_book'
    ? (refusal.params.book_id ?? null)
    : null

/** What keeps an import from becoming a book; null while all goes well. */
export function importTrouble({ status, errorCode, refusal }: KnownImport, text: PersonalLibraryText): string | null {
  if (duplicateOf(refusal)) return text.duplicateTitle
  if (refusal) return backendMessageOr(refusal, text.actionFailed)
  if (status === 'failed') return text.parseFailed(errorCode ?? '')
  return status === 'expired' || status === 'cancelled' ? text.expired : null
}
