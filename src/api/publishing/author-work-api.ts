import { jsonDateTime, jsonTrimmedOrNull } from '../../core/json'
import { int, type ModelOf, model, text, trimmed, trimmedOrNull } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'

/** A work as its author sees it. */
export const AuthorWork = model(
  {
    workId: text('work_id'),
    title: text('title'),
    creatorSummary: text('creator_summary'),
    sourceLocale: trimmedOrNull('source_locale'),
    chapterCount: int('chapter_count'),
    status: (map) => (jsonTrimmedOrNull(map, 'status') ?? '').toLowerCase(),
    publicationStatus: trimmed('publication_status'),
    reviewStatus: trimmedOrNull('review_status'),
    updatedAt: (map) =>
      jsonDateTime(map, 'updated_at') ?? jsonDateTime(map, 'reviewed_at') ?? jsonDateTime(map, 'review_submitted_at'),
  },
  {
    /** Where it stands, in the word that names its text. */
    standing: ({ status, publicationStatus, reviewStatus }) => {
      const isHeld = publicationStatus === 'review_hold'
      if (reviewStatus === 'rejected' && (isHeld || publicationStatus === 'draft')) return 'rejected'
      return isHeld ? 'reviewing' : status
    },
  },
)
export interface AuthorWork extends ModelOf<typeof AuthorWork> {}

/** What an author has brought onto the platform. */
export class AuthorWorkApi extends ApiClient {
  list = () => this.readList('/api/v1/author/works', AuthorWork)
}

export const authorWorkApi = service('AuthorWorkApi', () => new AuthorWorkApi(find(httpUtil)))
