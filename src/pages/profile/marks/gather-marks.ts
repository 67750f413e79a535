import { readerHighlightApi } from '../../../api/reader/reader-highlight-api'
import { mergeHighlightGroups } from '../../../common/marks/merge-highlight-groups'
import type { Page } from '../../../core/model'
import { find } from '../../../core/registry'
import { invalidResponse } from '../../../net/backend-api-error'
import { markOfBookmark, markOfHighlight, type ReadingMark } from './reading-mark'

interface Scope {
  /** Only of this work; otherwise of all, and of the reader's own books. */
  readonly workId?: string
  readonly isWanted: () => boolean
}

async function allPages<T>(read: (cursor: string | null) => Promise<Page<T>>, isWanted: () => boolean) {
  const items: T[] = []
  const cursors = new Set<string | null>()
  let cursor: string | null = null
  do {
    // The same cursor again would bring the same page for ever.
    if (cursors.has(cursor)) throw invalidResponse()
    cursors.add(cursor)
    const page: Page<T> = await read(cursor)
    items.push(...page.items)
    cursor = page.nextCursor
  } while (cursor !== null && isWanted())
  return items
}

/** Everything that the reader has marked, in no order. */
export async function gatherMarks({ workId, isWanted }: Scope): Promise<readonly ReadingMark[]> {
  const api = find(readerHighlightApi)
  const query = { workId, includePersonal: !workId, limit: 200 }
  const [highlights, bookmarks] = await Promise.all([
    allPages((cursor) => api.list({ ...query, cursor }).ask(), isWanted),
    allPages((cursor) => api.bookmarks({ ...query, cursor }), isWanted),
  ])
  return [...mergeHighlightGroups(highlights).map(markOfHighlight), ...bookmarks.map(markOfBookmark)]
}
