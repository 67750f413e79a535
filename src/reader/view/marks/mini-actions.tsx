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
import styles from './mini-actions.module.css'

/** Marks the page in view. */
type PageMark = Pick<ReaderBookmarks, 'onPage' | 'canToggle' | 'toggle'>

interface ReaderMiniActionsProps {
  /** Left out where nobody can comment, or mark a page. */
  readonly onComments?: () => void
  readonly bookmarks?: PageMark
}

/** What can be done with the page in view, in one small bar over the lower one. */
export const ReaderMiniActions = ({ onComments, bookmarks }: ReaderMiniActionsProps) => (
  <div class={styles.bar}>
    {onComments && <CommentsButton onTap={onComments} />}
    {bookmarks && <BookmarkButton bookmarks={bookmarks} />}
  </div>
)

function CommentsButton({ onTap }: { readonly onTap: () => void }) {
  const text = useText(VarnelReaderChapterEndText)
  return (
    <VarnelPressable class={styles.button} onTap={onTap} aria-label={text.comments} data-key="reader-mini-comments">
      <VarnelIcon name="comment" size={24} color="currentColor" />
    </VarnelPressable>
  )
}

function BookmarkButton({ bookmarks }: { readonly bookmarks: PageMark }) {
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

async function toggle(bookmarks: PageMark): Promise<void> {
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
