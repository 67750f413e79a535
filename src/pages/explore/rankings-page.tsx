import { BookTagSelection } from '../../api/explore/book-tag-selection'
import type { ExploreBooklist, ExploreRankingItem } from '../../api/explore/explore-lists'
import { BookTagFilterButton } from '../../common/book-tags/book-tag-filter-button'
import { BookTagLabels, bookTagsAvailable } from '../../common/book-tags/book-tag-labels'
import { VarnelCollectionRow } from '../../common/booklists/collection-row'
import { ListBody } from '../../common/lists/list-body'
import { RankingsArgs } from '../../common/route-arguments/explore-routes'
import { ExploreWorkRow, sampleWork } from '../../common/works/explore-work-row'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelFormat } from '../../text/format'
import { VarnelBookTagText } from '../../text/groups/explore/book-tag-text'
import { VarnelExploreRankingsPageText } from '../../text/groups/explore/explore-rankings-text'
import { VarnelHomeBooklistText } from '../../text/groups/home/home-booklist-text'
import { VarnelNotificationCenterPageText } from '../../text/groups/notifications/notification-center-text'
import { VarnelUserHomePageText } from '../../text/groups/users/user-home-text'
import { useText } from '../../text/use-text'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelTabs } from '../../ui/tabs/varnel-tabs'
import lists from './explore-lists.module.css'
import { sampleBooklist } from './public-booklists-page'
import { RankingRankBadge } from './ranking-rank-badge'
import { RankingsController, rankingBoards, rankingPeriods } from './rankings-controller'
import styles from './rankings-page.module.css'

type Props = PageProps<RankingsController>

const boardNames = { popular: 'popular', rating: 'rating', new: 'newest' } as const
const periodNames = { '7d': 'week', '30d': 'month' } as const

function RankingsPage({ controller }: Props) {
  const text = useText(VarnelExploreRankingsPageText)
  const tags = BookTagLabels.title(controller.bookTags.value, useText(VarnelBookTagText))
  return (
    <VarnelPage title={tags ?? controller.categoryTitle ?? text.title} backLabel={text.back} gap={12}>
      {controller.catalogue.value && <ObjectTabs controller={controller} />}
      {controller.showsBooklists.value ? (
        <Booklists controller={controller} />
      ) : (
        <>
          <Filters controller={controller} />
          <Works controller={controller} />
        </>
      )}
    </VarnelPage>
  )
}

function ObjectTabs({ controller }: Props) {
  const text = useText(VarnelUserHomePageText)
  return (
    <VarnelTabs
      look="segmented"
      items={[text.tabLabel('works'), text.tabLabel('booklists')]}
      index={Number(controller.showsBooklists.value)}
      onChanged={(index) => controller.showBooklists(index === 1)}
      data-key="rankings-object-tabs"
    />
  )
}

function Filters({ controller }: Props) {
  const text = useText(VarnelExploreRankingsPageText)
  const { board, period, bookTags } = controller
  const computedAt = controller.works.first.value?.computedAt
  return (
    <div class={styles.filters}>
      <div class={styles.line} data-key="rankings-board-tabs">
        {rankingBoards.map((it) => (
          <VarnelTag
            key={it}
            label={text.boardLabel(boardNames[it])}
            selected={it === board.value}
            onTap={() => controller.selectBoard(it)}
          />
        ))}
        {bookTagsAvailable.value && (
          <span class={styles.atEnd}>
            <BookTagFilterButton
              count={BookTagSelection.count(bookTags.value)}
              onTap={() => void controller.openFilter()}
              data-key="rankings-book-tag-filter"
            />
          </span>
        )}
      </div>
      <LengthTabs controller={controller} />
      <div class={styles.line}>
        {board.value !== 'rating' && (
          <VarnelTabs
            look="plain"
            items={rankingPeriods.map((it) => text.periodLabel(periodNames[it]))}
            index={rankingPeriods.indexOf(period.value)}
            onChanged={(index) => controller.selectPeriod(rankingPeriods[index]!)}
            data-key="rankings-period-tabs"
          />
        )}
        {computedAt && (
          <span class={styles.computedAt}>{text.computedAt({ time: VarnelFormat.relativeTime(computedAt) })}</span>
        )}
      </div>
    </div>
  )
}

function LengthTabs({ controller }: Props) {
  const { filterAll } = useText(VarnelNotificationCenterPageText)
  const lengths = controller.catalogue.value?.lengthFilters ?? []
  if (lengths.length === 0) return null
  const choices = [{ key: null, displayName: filterAll }, ...lengths]
  return (
    <div class={styles.line} data-key="rankings-length-filter">
      {choices.map(({ key, displayName }) => (
        <VarnelTag
          key={key}
          label={displayName}
          selected={key === controller.lengthKey.value}
          onTap={() => controller.selectLength(key)}
        />
      ))}
    </div>
  )
}

function Works({ controller }: Props) {
  const text = useText(VarnelExploreRankingsPageText)
  const metricOf = useMetric()
  return (
    <div class={lists.rows}>
      <ListBody
        list={controller.works}
        sample={sampleRanked}
        text={text}
        empty={{ drawing: 'shelf', title: text.empty }}
        row={(item, place) => (
          <ExploreWorkRow
            key={item.work.workId}
            work={item.work}
            metric={metricOf(item)}
            leading={<RankingRankBadge rank={item.rank} />}
            place={text.rank({ rank: item.rank })}
            onTap={() => controller.reportWork(item, place)}
            data-key={`rankings-work-${item.work.workId}`}
          />
        )}
      />
    </div>
  )
}

function Booklists({ controller }: Props) {
  const text = useText(VarnelExploreRankingsPageText)
  const { bookCount } = useText(VarnelHomeBooklistText)
  const metaOf = ({ curator, bookCount: count }: ExploreBooklist) =>
    [curator.trim(), bookCount(count)].filter(Boolean).join(' · ')
  return (
    <div>
      <ListBody
        list={controller.booklists}
        sample={sampleBooklist}
        gap={16}
        text={text}
        empty={{ drawing: 'shelf', title: text.empty }}
        row={(booklist, place) => (
          <VarnelCollectionRow
            key={booklist.collectionId}
            title={booklist.title}
            covers={booklist.books}
            avatarUrl={booklist.avatarUrl}
            subtitle={metaOf(booklist)}
            leading={<RankingRankBadge rank={place + 1} />}
            onTap={() => controller.openBooklist(booklist)}
            data-key={`rankings-collection-${booklist.collectionId}`}
          />
        )}
      />
    </div>
  )
}

/** What a work's place in the ranking rests on. */
function useMetric() {
  const text = useText(VarnelExploreRankingsPageText)
  return ({ metricKind, metricValue, metricCount, publishedAt }: ExploreRankingItem): string | undefined => {
    if (metricKind === 'readers') return text.metricReaders(metricCount)
    if (metricKind === 'rating')
      return text.metricRating({ count: metricCount, score: VarnelFormat.decimal(metricValue) })
    return publishedAt ? text.metricNew({ time: VarnelFormat.relativeTime(publishedAt) }) : undefined
  }
}

const sampleRanked: ExploreRankingItem = {
  rank: 1,
  metricKind: 'readers',
  metricValue: 0,
  metricCount: 1200,
  publishedAt: null,
  work: { ...sampleWork, classification: null },
}

export default pageModule({
  page: RankingsPage,
  controller: (args: RankingsArgs | undefined) => new RankingsController(args ?? new RankingsArgs()),
})
