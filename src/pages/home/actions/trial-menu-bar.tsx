/*
 * Draws the bookshelf, comment and share buttons for the work a reader is at in the immersive
 * feed. The outer component picks that work from the feed's signals and remembers it; the inner
 * one asks the shelf and comment sessions for what to show, and sends taps on to the home actions.
 */
import { useRef } from 'preact/hooks'
import { bookshelfSession } from '../../../common/shelf/bookshelf-session'
import { BookshelfHeart } from '../../../common/works/bookshelf-heart'
import { workCommentCountSession } from '../../../common/works/work-comment-counts'
import { find } from '../../../core/registry'
import { VarnelFormat } from '../../../text/format'
import { VarnelHomeGlanceText } from '../../../text/groups/home/home-glance-text'
import { VarnelHomeTrialText } from '../../../text/groups/home/home-trial-text'
import { useText } from '../../../text/use-text'
import { VarnelAction, VarnelActionBar } from '../../../ui/bars/varnel-action-bar'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import type { FeedWorkItem } from '../feed/feed-item'
import type { HomeController } from '../home-controller'
import type { HomeTrial } from '../trial/home-trial'
import type { HomeActions } from './home-actions'
import styles from './trial-menu-bar.module.css'

interface TrialMenuBarProps {
  readonly controller: HomeController
  readonly actions: HomeActions
}

/** What a reader can do with the work in view. It slides away with the last one, over a booklist or an essay. */
export function TrialMenuBar({ controller, actions }: TrialMenuBarProps) {
  const { current, nearest } = controller.feed
  // Null until the feed first comes to a work, and until then no buttons are drawn. A ref is
  // enough, as it is written while drawing and read in the same pass.
  const last = useRef<FeedWorkItem | null>(null)
  const isShown = nearest.value?.kind === 'work'
  // The current item goes before the nearest. With a work current and a booklist nearest, the bar
  // still holds that work while isShown is already false, so it leaves with its buttons in place.
  const item = [current.value, nearest.value].find((near) => near?.kind === 'work')
  // Not cleared when neither is a work: the bar would otherwise be empty while it slides out.
  // Meanwhile inert keeps the leftover buttons from taking taps or focus.
  if (item) last.current = item
  return (
    <div class={styles.place} data-shown={isShown} inert={!isShown}>
      {last.current && <Bar item={last.current} trial={controller.trials.of(last.current)} actions={actions} />}
    </div>
  )
}

interface BarProps {
  readonly item: FeedWorkItem
  readonly trial: HomeTrial
  readonly actions: HomeActions
}

function Bar({ item, trial, actions }: BarProps) {
  const text = useText(VarnelHomeTrialText)
  const labels = useText(VarnelHomeGlanceText)
  const shelf = find(bookshelfSession)
  const { work, stats } = item.feedWork
  const { workId, inBookshelf } = work
  const title = VarnelFormat.bareTitle(work.title)
  // Heart, label and number come from the session, which is given the feed's own flag and count
  // along with the id. Reading the feed item alone would leave out what the session knows.
  const isSaved = shelf.isInBookshelf(workId, inBookshelf)
  const saved = shelf.displayCount(workId, stats.bookshelfCount, inBookshelf)
  const comments = find(workCommentCountSession).countFor(workId, stats.commentCount)
  // The comments button has no tap handler until the trial's chapter signal holds a chapter.
  // Reading that signal while drawing brings the handler in once the chapter is there.
  const commentLabel = text.actionWithCount({ label: text.commentsAction, count: comments })
  return (
    <VarnelActionBar>
      <VarnelAction
        label={text.actionWithCount({
          label: isSaved ? text.bookshelfActionActive : text.bookshelfAction,
          count: saved,
        })}
        semanticLabel={(isSaved ? labels.removeFromBookshelfSemanticLabel : labels.addToBookshelfSemanticLabel)({
          title,
        })}
        isOn={isSaved}
        onTap={() => actions.toggleBookshelf(trial)}
        data-key="home-menu-bookshelf"
      >
        <BookshelfHeart active={isSaved} size={24} color="currentColor" />
      </VarnelAction>
      <VarnelAction
        label={commentLabel}
        onTap={trial.pages.chapter.value ? () => void actions.openChapterComments(trial) : undefined}
        data-key="home-menu-comments"
      >
        <VarnelIcon name="comment" size={24} color="currentColor" />
      </VarnelAction>
      <VarnelAction label={text.shareAction} onTap={() => actions.share(work)} data-key="home-menu-share">
        <VarnelIcon name="share" size={24} color="currentColor" />
      </VarnelAction>
    </VarnelActionBar>
  )
}
