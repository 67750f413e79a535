import type { RefObject } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { ListBody, ListRefresh } from '../../common/lists/list-body'
import { ExploreWorkRow, sampleWork } from '../../common/works/explore-work-row'
import { VarnelExploreRankingsPageText } from '../../text/groups/explore/explore-rankings-text'
import { VarnelExplorePageText } from '../../text/groups/explore/explore-text'
import { useText } from '../../text/use-text'
import { scrollerAround } from '../../ui/layout/scroller-around'
import { VarnelDivider } from '../../ui/layout/varnel-divider'
import { VarnelTabs } from '../../ui/tabs/varnel-tabs'
import lists from './explore-lists.module.css'
import { ExplorePostRow, samplePost } from './explore-post-row'
import { RankingRankBadge } from './ranking-rank-badge'
import { StripBanner } from './strip-banner'
import { type TrendingBoard, type TrendingController, trendingBoards } from './trending-controller'
import styles from './trending-view.module.css'

interface Props {
  readonly controller: TrendingController
}

export function TrendingView({ controller }: Props) {
  const { trending } = useText(VarnelExplorePageText)
  const board = controller.board.value
  const tabs = useRef<HTMLDivElement>(null)
  useScrollPlaces(tabs, board)
  return (
    <>
      <div ref={tabs} class={styles.tabs}>
        <VarnelTabs
          look="section"
          items={trending.tabs}
          index={trendingBoards.indexOf(board)}
          onChanged={(index) => controller.select(trendingBoards[index]!)}
          data-key="explore-trending-tabs"
        />
      </div>
      <div key={board} data-key={`explore-trending-${board}`}>
        {board === 'works' ? <Works controller={controller} /> : <Posts controller={controller} board={board} />}
      </div>
    </>
  )
}

/** Brings the reader back to where they left a board. */
function useScrollPlaces(inside: RefObject<HTMLElement | null>, board: TrendingBoard) {
  const places = useRef(new Map<TrendingBoard, number>())
  useLayoutEffect(() => {
    const scroller = scrollerAround(inside.current!)
    if (!scroller) return
    // Until something was scrolled all stand at the top; to say so would lay the page out.
    if (places.current.size > 0) scroller.scrollTop = places.current.get(board) ?? 0
    const keep = () => places.current.set(board, scroller.scrollTop)
    scroller.addEventListener('scroll', keep, { passive: true })
    return () => scroller.removeEventListener('scroll', keep)
  }, [board])
}

function useListText() {
  const { trending, retry } = useText(VarnelExplorePageText)
  return { loadFailed: trending.loadFailed, retry, empty: trending.empty }
}

function Posts({ controller, board }: Props & { readonly board: 'overall' | 'rising' }) {
  const { trending } = useText(VarnelExplorePageText)
  const text = useListText()
  const list = controller.posts[board]
  const sample = { ...samplePost, rank: 1, heat: 1 }
  return (
    <>
      <ListRefresh list={list} text={text} />
      <StripBanner banners={controller.banners} />
      <ListBody
        pulledAbove
        list={list}
        rowsAtFirst={6}
        sample={sample}
        text={text}
        empty={{ drawing: 'letter', title: text.empty }}
        row={(item) => (
          <div key={item.post.id}>
            {item.rank > 1 && <VarnelDivider />}
            <ExplorePostRow
              item={item}
              reactions={controller.reactions}
              leading={<RankingRankBadge rank={item.rank} />}
              meta={(board === 'rising' ? trending.risingReplies : trending.heat)({ count: item.heat })}
              data-key={`explore-trending-post-${item.post.id}`}
            />
          </div>
        )}
      />
    </>
  )
}

function Works({ controller }: Props) {
  const { trending } = useText(VarnelExplorePageText)
  const ranking = useText(VarnelExploreRankingsPageText)
  const text = useListText()
  const sample = {
    rank: 1,
    metricKind: '',
    metricValue: 0,
    metricCount: 100,
    publishedAt: null,
    work: { ...sampleWork, classification: null },
  }
  return (
    <>
      <ListRefresh list={controller.works} text={text} />
      <StripBanner banners={controller.banners} />
      <div class={lists.rows}>
        <ListBody
          pulledAbove
          list={controller.works}
          sample={sample}
          text={text}
          empty={{ drawing: 'shelf', title: text.empty }}
          row={({ work, rank, metricCount: count }) => (
            <ExploreWorkRow
              key={work.workId}
              work={work}
              leading={<RankingRankBadge rank={rank} />}
              place={ranking.rank({ rank })}
              metric={trending.discussing({ count })}
              data-key={`explore-trending-work-${work.workId}`}
            />
          )}
        />
      </div>
    </>
  )
}
