/*
 * Gives the clients for readers' own books their shared error codes, and a way to hold back
 * requests for endpoints that a server may lack. `circlePath` builds a request path together with
 * its contract name, and `gated` checks such a name before it lets a read go out.
 */
import type { Read } from '../../core/latest'
import { ApiClient, baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'

/** A path and the name of its contract, which says ":param" for each id. */
export interface CirclePath {
  readonly path: string
  readonly contract: string
}

/**
 * The ids go into `path` only: a template with "b1" between "/books/" and "/units" has the
 * contract "/books/:param/units", whatever the id. Contracts must stay free of ids, since `gated`
 * looks them up by name.
 */
export const circlePath = (segments: TemplateStringsArray, ...ids: readonly string[]): CirclePath => ({
  path: apiPath(segments, ...ids),
  contract: segments.join(':param'),
})

/** Base of the classes that ask for readers' own books. */
export abstract class LibraryArea extends ApiClient {
  /**
   * Replaces the set of the base class, hence the spread; a subclass that overrides it again must
   * spread this one in likewise.
   */
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'invalid_value',
    'rate_limited',
    'personal_library_disabled',
    'personal_library_book_not_found',
    'personal_library_unit_not_found',
    'personal_library_comments_disabled',
    'personal_library_comment_not_found',
    'personal_library_search_disabled',
    'personal_library_sharing_disabled',
    'personal_library_sharing_blocked',
    'personal_library_sharing_suspended',
    'personal_library_sharing_consent_required',
    'personal_library_share_invite_invalid',
    'personal_library_share_limit_reached',
    'personal_library_share_not_found',
    'paragraph_content_hash_mismatch',
    'invalid_anchor_offset',
    'personal_library_annotations_disabled',
    'personal_library_owner_only',
    'personal_library_duplicate_book',
    'personal_library_quota_exceeded',
    'personal_library_file_invalid',
    'personal_library_file_too_large',
    'personal_library_storage_unavailable',
    'personal_library_import_not_found',
    'personal_library_import_not_ready',
    'personal_library_import_already_committed',
    'personal_library_language_unconfirmed',
    'personal_library_translation_exists',
    'personal_translation_unavailable',
    'personal_translation_consent_required',
    'personal_translation_same_language',
    'personal_translation_not_current',
    'personal_translation_not_found',
  ])

  /** For endpoints that not every server has: fails with a `ContractCapabilityError` before anything is sent. */
  protected gated<T>(contract: string, read: Read<T>): Read<T> {
    // A copy, so the `read` that was passed in stays ungated.
    return {
      ...read,
      // Being `async`, it turns a throw from the check into a rejected promise, so callers handle
      // it like any failed request.
      ask: async (isCurrent) => {
        // Must come before `read.ask`, which sends the request. The check is made at each `ask`,
        // not when the gated read is built, and always for GET.
        this.http.requireContractProposal('GET', contract)
        return read.ask(isCurrent)
      },
    }
  }
}
