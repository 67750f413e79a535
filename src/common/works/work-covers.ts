import { readerWorkApi } from '../../api/works/reader-work-api'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { ignoreFailure } from '../../platform/failure'
import { bookshelfSession } from '../shelf/bookshelf-session'

/**
 * The covers of works for lists that come without: first those on the reader's shelf, which are here already, then the
 * server's. Works without a cover have no entry.
 */
export async function coversOf(
  workIds: readonly string[],
  { fetchMissing = true } = {},
): Promise<ReadonlyMap<string, string>> {
  const wanted = new Set(workIds.filter((id) => id !== ''))
  const covers = new Map<string, string>()
  const take = (work: { readonly workId: string; readonly coverUrl: string | null } | undefined) => {
    if (work?.coverUrl?.trim()) covers.set(work.workId, work.coverUrl)
  }
  if (wanted.size === 0) return covers
  const shelf = find(bookshelfSession)
  await shelf.ensureLoaded()
  if (shelf.failure.peek()) developerLog('WorkCoverLookup', '取封面时书架加载失败', shelf.failure.peek())
  for (const work of shelf.works.peek()) if (wanted.has(work.workId)) take(work)
  if (!fetchMissing) return covers
  const api = find(readerWorkApi)
  const missing = [...wanted].filter((id) => !covers.has(id))
  const fetchOne = async (workId: string) => {
    const read = api.workDetail(workId)
    const { coverUrl } = read.kept()?.value ?? (await read.ask())
    take({ workId, coverUrl })
  }
  await Promise.all(missing.map((id) => fetchOne(id).catch(ignoreFailure)))
  return covers
}
