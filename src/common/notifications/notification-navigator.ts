import { readerBooklistApi } from '../../api/collections/reader-booklist-api'
import { readerParagraphCommentApi } from '../../api/comments/reader-paragraph-comment-api'
import type {
  ReaderNotification,
  ReaderNotificationDestination,
  ReaderNotificationType,
} from '../../api/notifications/reader-notification-api'
import { ReaderBookmarkPosition } from '../../api/reader/bookmark'
import { readerWorkApi } from '../../api/works/reader-work-api'
import { Behavior } from '../../core/behavior'
import { sameAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { asFailure, Failure } from '../../platform/failure'
import { within } from '../../platform/within'
import { VarnelReaderParagraphCommentText } from '../../text/groups/reader/paragraph-comment-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { BooklistDetailArgs } from '../route-arguments/booklist-routes'
import { CreatorWorkArgs } from '../route-arguments/create-center-routes'
import { EssayDetailArgs } from '../route-arguments/essay-routes'
import { UserHomeArgs } from '../route-arguments/people-routes'
import { PersonalLibraryReaderArgs } from '../route-arguments/personal-library-reader-args'
import { ReaderRouteArgs } from '../route-arguments/reader-route-args'
import { BookDetailArguments } from '../route-arguments/works-routes'
import { BookDetailPresenter } from '../works/book-detail-presenter'

type Place = ReaderNotificationDestination
/** Opens the page, unless the reader has meanwhile gone elsewhere; ends when they come back from it. */
type Go = (open: () => Promise<unknown>) => Promise<unknown>
type Way = (place: Place, go: Go, type: ReaderNotificationType | null) => Promise<unknown>

const openChapter = (workId: string, chapterId: string) =>
  navigator.push('/reader', new ReaderRouteArgs(workId, { chapterId }))

/** What the server calls the places that notifications lead to. */
const ways: Readonly<Record<string, Way | undefined>> = {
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

  async work_comments(place, go) {
    const { workId, chapterId, paragraphIndex } = place
    if (!workId) return
    if (!chapterId) return go(() => navigator.push('/book-detail/reviews', new BookDetailArguments(workId)))
    if (paragraphIndex === null) {
      return go(() => navigator.push('/reader', new ReaderRouteArgs(workId, { chapterId, showComments: true })))
    }
    const bookmarkPosition = await commentedPlace(workId, chapterId, place)
    await go(() => {
      if (!bookmarkPosition) VarnelToast.show(textNow(VarnelReaderParagraphCommentText).anchorGone)
      return navigator.push(
        '/reader',
        new ReaderRouteArgs(workId, { chapterId, bookmarkPosition, showComments: bookmarkPosition !== undefined }),
      )
    })
  },

  creator_work: async ({ workId }, go) =>
    workId && go(() => navigator.push('/create-center/creator-work-detail', new CreatorWorkArgs(workId))),

  essay: async ({ essayId, commentId, replyId }, go, type) => {
    const missingComment = type === 'comment' && commentId === ''
    const comment = { commentId: commentId || undefined, replyId: replyId ?? undefined, missingComment }
    return essayId && go(() => navigator.push('/essay-detail', new EssayDetailArgs(essayId, comment)))
  },

  user_profile: async ({ userId }, go) => userId && go(() => navigator.push('/user-home', new UserHomeArgs(userId))),

  async personal_library(commentDestination, go) {
    const { workId, chapterId, paragraphIndex } = commentDestination
    if (!workId) return
    const args = new PersonalLibraryReaderArgs(workId, {
      unitId: chapterId ?? undefined,
      anchor: paragraphIndex === null ? undefined : { paragraphIndex, charStart: 0 },
      openCommentsMode: !chapterId ? 'book_review' : paragraphIndex === null ? 'unit' : 'paragraph',
      commentDestination,
    })
    await go(() => navigator.push('/shelf/personal-library/reader', args))
  },
}

/** How long a reader waits for the way to be looked up, in milliseconds. Then they go where it most likely leads. */
const patience = 1000

/** Where a comment stands now: the text may have changed since. Nothing when its paragraph is gone. */
async function commentedPlace(workId: string, chapterId: string, place: Place) {
  const toldPlace = ReaderBookmarkPosition({ paragraph_id: place.paragraphId, paragraph_index: place.paragraphIndex })
  if (place.commentId === '') return toldPlace
  try {
    const asked = find(readerParagraphCommentApi).paragraphComments(workId, chapterId, 'latest').ask()
    const comments = await within(patience, asked)
    const comment = comments?.find(({ commentId }) => commentId === place.commentId)
    if (!comment) return toldPlace
    const { anchorStatus, paragraphId: paragraph_id, paragraphIndex: paragraph_index } = comment
    return anchorStatus === 'orphaned' ? undefined : ReaderBookmarkPosition({ paragraph_id, paragraph_index })
  } catch (thrown) {
    asFailure(thrown)
    return toldPlace
  }
}

/** A chapter may be gone by now. Where the server can't say, the reader tries. */
async function hasChapter(workId: string, chapterId: string): Promise<boolean> {
  const read = find(readerWorkApi).workDetail(workId)
  const isListed = (work: Awaited<ReturnType<typeof read.ask>>) =>
    work.chapters.some((chapter) => chapter.chapterId === chapterId)
  const kept = read.kept()
  if (kept && isListed(kept.value)) return true
  try {
    return (await within(patience, read.ask().then(isListed))) ?? true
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
  open = async ({ destination, type }: ReaderNotification): Promise<void> => {
    if (!destination || this.isOpening || !this.isPageOpen()) return
    const [isSameAccount, page] = [sameAccount(), navigator.currentRoute]
    const isHere = () => this.isPageOpen() && isSameAccount() && page === navigator.currentRoute
    this.isOpening = true
    Behavior.track('notification_open', { properties: { notification_type: destination.kind, source: 'inbox' } })
    try {
      await ways[destination.kind]?.(destination, async (open) => isHere() && open(), type)
    } finally {
      this.isOpening = false
    }
  }
}
