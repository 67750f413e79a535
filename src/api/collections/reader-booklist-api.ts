/*
 * Creates a booklist, reads one, and lists those of the reader. A creation answers with both ids,
 * and its `collectionId` is the one that ReaderCollectionApi takes for later changes.
 */
import { type ModelOf, model, text } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { httpUtil } from '../../net/http-util'
import { ExploreBooklistPage } from '../explore/explore-lists'

/** A booklist has two ids; its pages are opened with that of its collection. */
export const ReaderBooklistDetail = model({ id: text('id'), collectionId: text('collection_id'), title: text('title') })
export interface ReaderBooklistDetail extends ModelOf<typeof ReaderBooklistDetail> {}

const path = '/api/v1/reader/booklists'

/** The reader's own booklists. */
export class ReaderBooklistApi extends ApiClient {
  /**
   * An empty description is passed on as undefined, not as ''. So create('Rain', '', []) hands
   * over the title and an empty `books` list.
   */
  create = (title: string, description: string, workIds: readonly string[]) =>
    this.write('POST', path, ReaderBooklistDetail, {
      data: { title, description: description || undefined, books: workIds.map((work_id) => ({ work_id })) },
    })

  /**
   * Takes the booklist's own `id`, whereas ReaderCollectionApi.detail takes the `collectionId`.
   */
  detail = (booklistId: string) =>
    this.read(apiPath`/api/v1/reader/booklists/${booklistId}`, ReaderBooklistDetail, { authMode: 'optionalToken' })

  myBooklists = () => this.read('/api/v1/reader/collections/mine', ExploreBooklistPage)
}

export const readerBooklistApi = service('ReaderBooklistApi', () => new ReaderBooklistApi(find(httpUtil)))
