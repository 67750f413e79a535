/*
 * Draws the home feed as a vertical pager with one card a screen, or a page state where there is
 * nothing to swipe. The outer component reads the list's signals and picks failure, emptiness,
 * skeleton or cards, in that order. Cards ties the pager, the keys, the wheel and the pull to
 * refresh to the one feed in the controller, and each slot then draws the component for its kind
 * of item.
 */
import { useCallback, useRef } from 'preact/hooks'
import { PagerView } from '../../../reader/engine/body/pager-view'
import { VarnelHomeTrialText } from '../../../text/groups/home/home-trial-text'
import { useText } from '../../../text/use-text'
import { Later } from '../../../ui/layout/later'
import { PullToRefresh } from '../../../ui/lists/pull-to-refresh'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { VarnelTypographyState } from '../../../ui/type/typography-state'
import type { HomeController } from '../home-controller'
import { TrialCard } from '../trial/trial-card'
import { TrialSkeleton } from '../trial/trial-skeleton'
import type { FeedItem } from './feed-item'
import styles from './feed-stage.module.css'
import { useFeedKeys } from './use-feed-keys'

interface FeedStageProps {
  readonly controller: HomeController
}

/** One card a screen, with the next ones below it. */
export function FeedStage({ controller }: FeedStageProps) {
  const { list } = controller.feed
  const text = useText(VarnelHomeTrialText)
  const hasItems = list.items.value.length > 0
  // A failed end counts only while there are no items. With cards on the screen they stay, and the
  // feed asks again when the reader moves on.
  if (list.failure.value || (!hasItems && list.end.value === 'failed')) {
    return (
      <div class={styles.state}>
        <VarnelPageState
          drawing="letter"
          title={text.loadFailed}
          action={{ label: text.retry, onPress: () => void list.load(), 'data-key': 'home-retry' }}
        />
      </div>
    )
  }
  if (list.isEmpty.value) {
    return (
      <div class={styles.state}>
        <VarnelPageState
          drawing="moon"
          title={text.worksEmpty}
          action={{ label: text.retry, onPress: () => void controller.refresh(), 'data-key': 'home-look-again' }}
        />
      </div>
    )
  }
  // Also while more is fetched since everything so far was hidden.
  return hasItems ? <Cards controller={controller} /> : <TrialSkeleton />
}

/**
 * Page changes need no callback here, since HomeFeed follows the pager's index signal by itself.
 */
const nothing = () => {}
const keyOf = ({ key }: FeedItem) => key

function Cards({ controller }: FeedStageProps) {
  const { feed, trials } = controller
  const tools = controller.tools.value
  const text = useText(VarnelHomeTrialText)
  const count = feed.list.items.value.length
  const root = useRef<HTMLDivElement>(null)
  useFeedKeys(root, controller)
  // Stays the same function while the controller does, even when Cards is drawn again for a new
  // count. The key gives each item its own Later, so a slot that gets another item keeps no state
  // of the one before.
  const draw = useCallback(
    (item: FeedItem | null) =>
      item ? (
        <Later key={item.key} isSeen={controller.isInFront()}>
          <Card item={item} controller={controller} />
        </Later>
      ) : (
        <TrialSkeleton />
      ),
    [controller],
  )
  const refresh = async () => {
    if (!(await controller.refresh())) VarnelToast.show(text.loadFailed)
  }
  // Until trials.mayGoAhead is true, the pager is told of no page behind the current one: with 10
  // items and index 2 the page count is 3. A touch calls goAhead in the capture phase, before
  // handlers further down hear of it; useFeedKeys does the same for keys and the wheel.
  return (
    <div
      ref={root}
      class={styles.feed}
      onTouchStartCapture={trials.mayGoAhead.value ? undefined : trials.goAhead}
      onScrollCapture={feed.look}
      data-key="home-feed"
    >
      {tools && <tools.parts.Ambience feed={feed} stage={root} />}
      <PullToRefresh onRefresh={refresh} />
      <div class={styles.cards}>
        <PagerView
          pager={feed.pager}
          pageCount={trials.mayGoAhead.value ? count : Math.min(count, feed.pager.index.value + 1)}
          isVertical
          turnsByFinger
          direction={VarnelTypographyState.locale.value.direction}
          pageAt={feed.itemAt}
          drawSlot={draw}
          wholeOf={keyOf}
          onPageChanged={nothing}
          onPreviousPage={nothing}
          onNextPage={feed.askForMore}
        />
      </div>
    </div>
  )
}

/**
 * A work is drawn without the tools; other kinds show the skeleton until these are there. Whatever
 * is neither work nor booklist is taken for an essay, so a new kind needs its own branch before
 * the last line.
 */
function Card({ item, controller }: FeedStageProps & { readonly item: FeedItem }) {
  if (item.kind === 'work') {
    return <TrialCard item={item} trial={controller.trials.of(item)} controller={controller} />
  }
  const tools = controller.tools.value
  if (!tools) return <TrialSkeleton />
  const { parts, actions } = tools
  if (item.kind === 'booklist') return <parts.BooklistCard item={item} controller={controller} actions={actions} />
  return <parts.EssayCard essay={item.essay} actions={actions} rest={controller.feed.pager.settled} />
}
