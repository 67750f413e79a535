import { list } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { httpUtil } from '../../net/http-util'
import { ReaderWorkCardResponse } from '../works/reader-work'

const path = '/api/v1/reader/bookshelf'
/** Any object says that it worked. */
const done = () => true

/** The works that the reader has saved. */
export class ReaderBookshelfApi extends ApiClient {
  list = () => this.read(path, list('items', ReaderWorkCardResponse))

  add = (workId: string) => this.write('POST', `${path}/items`, done, { data: { work_id: workId } })

  remove = (workId: string) => this.write('DELETE', apiPath`/api/v1/reader/bookshelf/items/${workId}`, done)
}

export const readerBookshelfApi = service('ReaderBookshelfApi', () => new ReaderBookshelfApi(find(httpUtil)))
