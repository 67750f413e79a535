import type { ComponentChildren } from 'preact'
import { useRef } from 'preact/hooks'
import { bookshelfSession } from '../../../common/shelf/bookshelf-session'
import { BookshelfHeart } from '../../../common/works/bookshelf-heart'
import { workCommentCountSession } from '../../../common/works/work-comment-counts'
import { find } from '../../../core/registry'
import { VarnelFormat } from '../../../text/format'
import { VarnelHomeGlanceText } from '../../../text/groups/home/home-glance-text'
import { VarnelHomeTrialText } from '../../../text/groups/home/home-trial-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelGlassSurface } from '../../../ui/glass/varnel-glass-surface'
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
  const item = controller.feed.current.value
  const last = useRef<FeedWorkItem | null>(null)
  const isShown = item?.kind === 'work'
  if (isShown) last.current = item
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
  const isSaved = shelf.isInBookshelf(workId, inBookshelf)
  const saved = shelf.displayCount(workId, stats.bookshelfCount, inBookshelf)
  const comments = find(workCommentCountSession).countFor(workId, stats.commentCount)
  const commentLabel = text.actionWithCount({ label: text.commentsAction, count: comments })
  return (
    <VarnelGlassSurface>
      <div class={styles.bar}>
        <Action
          label={text.actionWithCount({
            label: isSaved ? text.bookshelfActionActive : text.bookshelfAction,
            count: saved,
          })}
          spoken={(isSaved ? labels.removeFromBookshelfSemanticLabel : labels.addToBookshelfSemanticLabel)({ title })}
          isOn={isSaved}
          onTap={() => actions.toggleBookshelf(trial)}
          data-key="home-menu-bookshelf"
        >
          <BookshelfHeart active={isSaved} size={24} />
        </Action>
        <Action
          label={commentLabel}
          onTap={() => void actions.openChapterComments(trial)}
          data-key="home-menu-comments"
        >
          <VarnelIcon name="comment" size={24} color="currentColor" />
        </Action>
        <Action label={text.shareAction} onTap={() => actions.share(work)} data-key="home-menu-share">
          <VarnelIcon name="share" size={24} color="currentColor" />
        </Action>
      </div>
    </VarnelGlassSurface>
  )
}

interface ActionProps {
  readonly label: string
  readonly spoken?: string
  readonly isOn?: boolean
  readonly onTap: () => void
  readonly children: ComponentChildren
  readonly 'data-key': string
}

const Action = ({ label, spoken = label, isOn, onTap, children, ...rest }: ActionProps) => (
  <VarnelPressable {...rest} class={styles.action} onTap={onTap} aria-label={spoken} aria-pressed={isOn}>
    {children}
    <span class={styles.label}>{label}</span>
  </VarnelPressable>
)
