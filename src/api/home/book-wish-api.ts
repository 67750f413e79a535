/*
 * Sends a reader's wish for a book to the server, under an idempotency key that the caller
 * supplies, so that a repeated attempt can carry the same one.
 */
import { withoutNulls } from '../../core/json'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'

/** A book that somebody would like to read here. */
export interface BookWish {
  readonly title: string
  readonly authorHint: string | null
  readonly note: string | null
}

const path = '/api/v1/reader/book-wishes'

export class BookWishApi extends ApiClient {
  submit = async ({ title, authorHint, note }: BookWish, idempotencyKey: string): Promise<void> => {
    // Comes before the write: if it throws, nothing is sent and the returned promise rejects.
    this.http.requireContractProposal('POST', path)
    await this.write('POST', path, null, {
      data: withoutNulls({ title, author_hint: authorHint, note }),
      headers: { 'Idempotency-Key': idempotencyKey },
    })
  }
}

export const bookWishApi = service('BookWishApi', () => new BookWishApi(find(httpUtil)))
