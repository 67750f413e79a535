import type { Read } from '../../core/latest'
import type { Page } from '../../core/model'

/** Among replies the newest stands last, also in a thread of hundreds. */
export const pagesOfReplies = 50

/** Looks in a list, page by page, for what was sent and got no answer. Most lists begin with the newest. */
export async function findSent<T>(
  read: (cursor?: string) => Read<readonly T[] | Page<T>>,
  isIt: (item: T) => boolean,
  mostPages = 5,
): Promise<T | null> {
  let cursor: string | undefined
  for (let page = 0; page < mostPages; page++) {
    const answer = await read(cursor).ask()
    const { items, nextCursor } = 'items' in answer ? answer : { items: answer, nextCursor: null }
    const found = items.find(isIt)
    if (found || !nextCursor) return found ?? null
    cursor = nextCursor
  }
  return null
}
