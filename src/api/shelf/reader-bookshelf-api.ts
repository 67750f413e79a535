import { list, type ModelOf, model, text, textOrNull } from '../../core/model'
import { find, findExisting, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { httpUtil } from '../../net/http-util'
import { responseCache } from '../../net/response-cache'
import { ratio } from '../works/reader-work'

const path = '/api/v1/reader/bookshelf'
/** Any object says that it worked. */
const done = () => true

/** What is kept of a work says whether it is saved, also after a restart. */
const tellWork = (workId: string, isSaved: boolean) =>
  findExisting(responseCache)?.change(apiPath`/api/v1/reader/works/${workId}`, { in_bookshelf: isSaved })

const leavingKept = { keepalive: true, leavesKept: true }

/** The app may be closed before the new shelf is there: until then the next start shows the old one, but trusts it no more. */
async function changeShelf(write: Promise<unknown>): Promise<void> {
  try {
    await write
  } finally {
    findExisting(responseCache)?.doubtFor(path)
  }
}

/** The answer says more of each work; a shelf of hundreds stands sooner without. */
const SavedWork = model({
  workId: text('work_id'),
  title: text('title'),
  author: text('author'),
  coverUrl: textOrNull('cover_url'),
  readingProgress: (map) => ratio(map, 'reading_progress'),
})
export interface SavedWork extends ModelOf<typeof SavedWork> {}

/** The works that the reader has saved. */
export class ReaderBookshelfApi extends ApiClient {
  list = () => this.read(path, list('items', SavedWork))

  add = async (workId: string): Promise<void> => {
    await changeShelf(this.write('POST', `${path}/items`, done, { data: { work_id: workId }, ...leavingKept }))
    tellWork(workId, true)
  }

  remove = async (workId: string): Promise<void> => {
    await changeShelf(this.write('DELETE', apiPath`/api/v1/reader/bookshelf/items/${workId}`, done, leavingKept))
    tellWork(workId, false)
  }
}

export const readerBookshelfApi = service('ReaderBookshelfApi', () => new ReaderBookshelfApi(find(httpUtil)))
