import type { AuthorWork } from '../../api/publishing/author-work'
import { authorWorkApi } from '../../api/publishing/author-work-api'
import { onePage, PagedList } from '../../common/lists/paged-list'
import { type Latest, readAs } from '../../core/latest'
import { compareNewestFirst } from '../../core/newest-first'
import { find } from '../../core/registry'

const newestFirst = (works: readonly AuthorWork[]) =>
  works.toSorted((a, b) => compareNewestFirst(a.updatedAt, b.updatedAt))

/** What the author has brought onto the platform, the last changed first. */
export const ownWorks = (loads: Latest, isWanted?: (work: AuthorWork) => boolean) =>
  new PagedList(
    loads,
    () => onePage(readAs(find(authorWorkApi).list(), newestFirst), isWanted),
    ({ workId }) => workId,
  )
