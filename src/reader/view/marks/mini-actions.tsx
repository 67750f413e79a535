import { promptSignIn } from '../../../common/guest/guest-gate'
import { isGuest } from '../../../core/present-account'
import { Failure } from '../../../platform/failure'
import { VarnelReaderChapterEndText } from '../../../text/groups/reader/chapter-end-text'
import { VarnelReaderBookmarkText } from '../../../text/groups/reader/chrome-text'
import { textNow, useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import type { ReaderBookmarks } from '../../session/reader-bookmarks'
import type { ReaderComments } from '../../session/reader-comments'
import type { ReaderController } from '../../session/reader-controller'
import { isTrialChapter } from '../../session/reader-directory'
import styles from './mini-actions.module.css'

interface ReaderMiniActionsProps {
  readonly controller: ReaderController
}

/** What can be done with the page in view, in one small bar over the lower one. */
export const ReaderMiniActions = ({ controller: { bookmarks, comments, core } }: ReaderMiniActionsProps) => (
  <div class={styles.bar}>
    {!isTrialChapter(core.chapter.value) && <CommentsButton comments={comments} />}
    <BookmarkButton bookmarks={bookmarks} />
  </div>
)

function CommentsButton({ comments }: { readonly comments: ReaderComments }) {
  const text = useText(VarnelReaderChapterEndText)
  return (
    <VarnelPressable
      class={styles.button}
      onTap={() => comments.openChapter()}
      aria-label={text.comments}
      data-key="reader-mini-comments"
    >
      <VarnelIcon name="comment" size={24} color="currentColor" />
    </VarnelPressable>
  )
}

function BookmarkButton({ bookmarks }: { readonly bookmarks: ReaderBookmarks }) {
  const text = useText(VarnelReaderBookmarkText)
  const isMarked = bookmarks.onPage.value !== null
  return (
    <VarnelPressable
      class={styles.button}
      onTap={isGuest() || bookmarks.canToggle.value ? () => void toggle(bookmarks) : undefined}
      aria-label={isMarked ? text.remove : text.add}
      aria-pressed={isMarked}
      data-key="reader-page-bookmark"
    >
      <VarnelIcon name="bookmark" size={24} color="currentColor" state={isMarked ? 'active' : 'defaultState'} />
    </VarnelPressable>
  )
}

async function toggle(bookmarks: ReaderBookmarks): Promise<void> {
  if (isGuest()) return promptSignIn('notes')
  const text = textNow(VarnelReaderBookmarkText)
  try {
    const change = await bookmarks.toggle()
    if (change) VarnelToast.show(text[change])
  } catch (thrown) {
    if (!(thrown instanceof Failure)) throw thrown
    VarnelToast.show(text.failed)
  }
}
