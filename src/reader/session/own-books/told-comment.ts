/*
 * Takes a reader from a notice about a comment to the comment itself. A watch waits for a chapter
 * with a known position and for the catalogue's capabilities, then one attempt picks the reviews
 * of the book, the thread of a paragraph or the comments of the unit. That session has to finish
 * loading before the comment can be looked up, and the panel opens after that, focused on the
 * reply or the comment. A toast tells the reader when the comment was not found.
 */
import { effect } from '@preact/signals'
import type { ThreadedCommentSession } from '../../../common/comments/threaded-comment-session'
import type { WrittenComment } from '../../../common/comments/written-comment'
import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import type { PersonalLibraryReaderArgs } from '../../../common/route-arguments/personal-library-reader-args'
import { find } from '../../../core/registry'
import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { textNow } from '../../../text/use-text'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import type { OwnBook } from './own-book'
import type { OwnChapter } from './own-chapter'
import type { OwnComments } from './own-comments'

type Told = PersonalLibraryReaderArgs['options']

/**
 * Shows the comment that somebody was told of, over the text that it is about. Waits until the text is there and the server
 * has said whether its readers may talk.
 */
export function openToldComment(core: OwnBook, comments: OwnComments, told: Told): void {
  let isAwaited = told.openCommentsMode !== undefined
  const { capabilities } = find(personalLibrarySession).catalogue
  core.watch(
    () => (core.pages.position.value && capabilities.value ? core.chapter.value : null),
    async (chapter) => {
      if (!chapter || !isAwaited) return
      // Cleared before the await, so that a change of chapter during loading cannot start a second
      // attempt.
      isAwaited = false
      if (!(await open(chapter, comments, told))) VarnelToast.show(textNow(PersonalLibraryText).commentUnavailable)
    },
  )
}

/** Returns whether the comment is there. Its neighbours show also without it. */
async function open(chapter: OwnChapter, comments: OwnComments, told: Told): Promise<boolean> {
  const { openCommentsMode: mode, commentDestination: place } = told
  const isOfBook = mode === 'book_review'
  // Reviews belong to the book, so a chapter named along with one does not matter.
  const isElsewhere = !isOfBook && place?.chapterId && place.chapterId !== chapter.chapterId
  if (!comments.isOffered.peek() || isElsewhere) return false
  if (isOfBook) {
    const { session } = comments.bookReviews()
    const isThere = await bring(session, told)
    comments.openUnit(chapter, { startsWithReviews: true, focusedId: focusOf(told) })
    return isThere
  }
  // Index 0 is a real paragraph and passes `??`; the source is asked only when no index was given.
  const index =
    place?.paragraphIndex ?? (place?.commentId ? await comments.source.paragraphOf(chapter, place.commentId) : null)
  if (index === null) {
    if (mode === 'paragraph') return false
    const isThere = await bring(comments.ofUnit(chapter), told)
    comments.openUnit(chapter, { focusedId: focusOf(told) })
    return isThere
  }
  const paragraph = chapter.map.uiSliceForProtocol(index)?.paragraph
  const session = paragraph && comments.sessionOf(paragraph.paragraphId)
  if (!session) return false
  const isThere = await bring(session, told)
  comments.openParagraph(paragraph, undefined, { focusedId: focusOf(told) })
  return isThere
}

const hasLoaded = (isThere: () => boolean): Promise<void> =>
  new Promise((resolve) => {
    const stop = effect(() => {
      if (!isThere()) return
      resolve()
      // An effect runs at once, so `stop` has no value yet if everything is loaded already. The
      // microtask runs after the assignment.
      queueMicrotask(() => stop())
    })
  })

/**
 * With `||`, an empty reply id falls back to the comment too.
 */
const focusOf = ({ commentDestination: place }: Told) => place?.replyId || place?.commentId || null

/** Opens the thread of a reply. */
async function bring<T extends WrittenComment>(
  session: ThreadedCommentSession<T>,
  { commentDestination: place }: Told,
): Promise<boolean> {
  if (!place?.commentId) return true
  const { commentId, replyId } = place
  await hasLoaded(() => !session.comments.isLoading.value && !session.submissions.isLoading.value)
  const comment = session.byId(commentId)
  if (comment && replyId) session.openReplies(comment)
  // A comment may also stand among the submissions, outside the threads.
  return comment !== null || session.submissions.items.peek().some(({ id }) => id === commentId)
}
