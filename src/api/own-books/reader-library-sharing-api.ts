import { find, service } from '../../core/registry'
import { apiPath } from '../../net/api-path'
import { httpUtil } from '../../net/http-util'
import { LibraryArea } from './library-area'
import { PersonalLibraryBookDetail } from './library-book'
import { PersonalLibraryShareInvite, PersonalLibraryShares } from './library-sharing'

/** Sharing a book of one's own with a few others. */
export class ReaderLibrarySharingApi extends LibraryArea {
  shares = (bookId: string) => this.read(apiPath`/api/v1/reader/library/books/${bookId}/shares`, PersonalLibraryShares)

  /**
   * The only answer that holds the invite's code. `termsVersion` names the terms that the owner has just agreed to; the
   * server refuses with "personal_library_sharing_consent_required" and the version to agree to.
   */
  createShareInvite = (bookId: string, termsVersion: string | null = null) =>
    this.write('POST', apiPath`/api/v1/reader/library/books/${bookId}/share-invites`, PersonalLibraryShareInvite, {
      data: termsVersion === null ? {} : { terms_version: termsVersion },
    })

  acceptShareInvite = (token: string) =>
    this.write('POST', '/api/v1/reader/library/share-invites/accept', PersonalLibraryBookDetail, { data: { token } })

  revokeShare = (bookId: string, shareId: string) =>
    this.write('DELETE', apiPath`/api/v1/reader/library/books/${bookId}/shares/${shareId}`)

  /** Takes the book back from all. A new invite turns sharing on again. */
  stopSharing = (bookId: string) =>
    this.write('PATCH', apiPath`/api/v1/reader/library/books/${bookId}/sharing`, PersonalLibraryShares, {
      data: { enabled: false },
    })
}

export const readerLibrarySharingApi = service(
  'ReaderLibrarySharingApi',
  () => new ReaderLibrarySharingApi(find(httpUtil)),
)
