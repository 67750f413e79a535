import { readerBooklistApi } from '../../api/collections/reader-booklist-api'
import type { ReaderNotification, ReaderNotificationDestination } from '../../api/notifications/reader-notification-api'
import { readerWorkApi } from '../../api/works/reader-work-api'
import { Behavior } from '../../core/behavior'
import { sameAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { Failure } from '../../platform/failure'
import { BooklistDetailArgs } from '../route-arguments/booklist-routes'
import { ReaderRouteArgs } from '../route-arguments/reader-route-args'
import { BookDetailPresenter } from '../works/book-detail-presenter'

type Place = ReaderNotificationDestination
/** Opens the page, unless the reader has meanwhile gone elsewhere; ends when they come back from it. */
type Go = (open: () => Promise<unknown>) => Promise<unknown>

const openChapter = (workId: string, chapterId: string) =>
  navigator.push('/reader', new ReaderRouteArgs(workId, { chapterId }))

/** What the server calls the places that news of works and booklists lead to. */
const ways: Readonly<Record<string, (place: Place, go: Go) => Promise<unknown>>> = {
  chapter: async ({ workId, chapterId }, go) => workId && chapterId && go(() => openChapter(workId, chapterId)),

  async work_detail({ workId, chapterId }, go) {
    if (!workId) return
    const isListed = chapterId !== null && (await hasChapter(workId, chapterId))
    await go(() => (isListed ? openChapter(workId, chapterId) : BookDetailPresenter.openPage(workId)))
  },

  async collection({ collectionId, booklistId, discussionId, replyId }, go) {
    const id = collectionId || (booklistId && (await find(readerBooklistApi).detail(booklistId).ask()).collectionId)
    if (!id) return
    const args = new BooklistDetailArgs(id, { discussionId: discussionId ?? undefined, replyId: replyId ?? undefined })
    await go(() => navigator.push(discussionId ? '/discussion-detail' : '/booklist-detail', args))
  },
}

/** A chapter may be gone by now. Where the server can't say, the reader tries. */
async function hasChapter(workId: string, chapterId: string): Promise<boolean> {
  const read = find(readerWorkApi).workDetail(workId)
  const isListed = (work: Awaited<ReturnType<typeof read.ask>>) =>
    work.chapters.some((chapter) => chapter.chapterId === chapterId)
  const kept = read.kept()
  if (kept && isListed(kept.value)) return true
  try {
    return isListed(await read.ask())
  } catch (thrown) {
    if (thrown instanceof Failure) return true
    throw thrown
  }
}

/** Opens what a notification is about: one at a time, and only while its page is open. */
export class NotificationNavigator {
  private isOpening = false

  constructor(private readonly isPageOpen: () => boolean) {}

  /** Ends when the reader has come back. */
  open = async ({ destination }: ReaderNotification): Promise<void> => {
    if (!destination || this.isOpening || !this.isPageOpen()) return
    const [isSameAccount, page] = [sameAccount(), navigator.currentRoute]
    const isHere = () => this.isPageOpen() && isSameAccount() && page === navigator.currentRoute
    this.isOpening = true
    Behavior.track('notification_open', { properties: { notification_type: destination.kind, source: 'inbox' } })
    try {
      await ways[destination.kind]?.(destination, async (open) => isHere() && open())
    } finally {
      this.isOpening = false
    }
  }
}
