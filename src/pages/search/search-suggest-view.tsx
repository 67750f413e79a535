import type { ComponentChildren } from 'preact'
import type { ExploreHotQuery, ExploreRecommendationItem } from '../../api/explore/explore-lists'
import { BookDetailPresenter } from '../../common/works/book-detail-presenter'
import { projectedLocale } from '../../core/projected-locale'
import type { PageProps } from '../../navigation/route'
import { VarnelSearchPageText } from '../../text/groups/search/search-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import type { HomeSearchController } from './home-search-controller'
import { SearchSectionTitle } from './search-section-title'
import styles from './search-suggest-view.module.css'

/** What was looked for before, what others look for, and works that the reader may like. */
export function SearchSuggestView({ controller }: PageProps<HomeSearchController>) {
  const text = useText(VarnelSearchPageText)
  const { suggestions } = controller
  if (suggestions.isLoading.value) {
    return (
      <VarnelGhost>
        <Suggestions recent={sampleQueries} hot={Array(5).fill(sampleHot)} recommended={[]} />
      </VarnelGhost>
    )
  }
  if (suggestions.failure.value) {
    const retry = { label: text.retry, onPress: () => void suggestions.load(), 'data-key': 'search-retry' }
    return <VarnelPageState drawing="letter" title={text.loadFailed} action={retry} />
  }
  return (
    <Suggestions
      recent={suggestions.recentQueries.value}
      hot={suggestions.hotSearches.value}
      recommended={suggestions.recommendations.value}
      controller={controller}
    />
  )
}

interface SuggestionsProps {
  readonly recent: readonly string[]
  readonly hot: readonly ExploreHotQuery[]
  readonly recommended: readonly ExploreRecommendationItem[]
  readonly controller?: HomeSearchController
}

function Suggestions({ recent, hot, recommended, controller }: SuggestionsProps) {
  const text = useText(VarnelSearchPageText)
  const clear = { label: text.recentClear, onPress: () => void controller?.suggestions.clearRecentQueries() }
  return (
    <div class={styles.sections}>
      {recent.length > 0 && (
        <section>
          <SearchSectionTitle title={text.recentTitle} action={clear} />
          <div class={styles.queries}>
            {recent.map((query) => (
              <VarnelTag key={query} label={query} onTap={() => controller?.submit(query, 'history')} />
            ))}
          </div>
        </section>
      )}
      {hot.length > 0 && (
        <section>
          <SearchSectionTitle title={text.hotTitle} subtitle={text.hotSubtitle} />
          {hot.map((item, place) => (
            <RankRow
              key={place}
              rank={place + 1}
              badge={item.kind === 'booklist' ? text.hotBooklistBadge : item.metric}
              onTap={() => controller?.openHot(item, place)}
              title={item.query}
            >
              <span class={styles.title}>{item.query}</span>
            </RankRow>
          ))}
        </section>
      )}
      {recommended.length > 0 && (
        <section>
          <SearchSectionTitle title={text.guessTitle} />
          {recommended.map((work, place) => (
            <RankRow
              key={work.workId}
              rank={place + 1}
              badge={reasonOf(work, text)}
              isAccented
              onTap={() => void BookDetailPresenter.openPage(work.workId, work)}
              title={work.title}
            >
              <span class={styles.workTitle} lang={localeOf(work)}>
                {work.title}
              </span>
              {work.author && <span class={styles.author}>{work.author}</span>}
            </RankRow>
          ))}
        </section>
      )}
    </div>
  )
}

interface RankRowProps {
  readonly rank: number
  readonly title: string
  readonly badge: string | undefined
  readonly isAccented?: boolean
  readonly onTap: () => void
  readonly children: ComponentChildren
}

/** One line of a list in which the first three stand out. */
const RankRow = ({ rank, title, badge, isAccented = false, onTap, children }: RankRowProps) => (
  <VarnelPressable class={styles.row} pressedScale={0.99} onTap={onTap} aria-label={`${rank} ${title}`}>
    <span class={styles.rank} data-top={rank <= 3}>
      {rank}
    </span>
    <span class={styles.words}>{children}</span>
    {badge && (
      <span class={styles.badge} data-accented={isAccented}>
        {badge}
      </span>
    )}
  </VarnelPressable>
)

function reasonOf({ reasonKey }: ExploreRecommendationItem, text: VarnelSearchPageText): string | undefined {
  if (reasonKey === 'recommendation.reason.latest_public_works') return text.guessBadgeNew
  return reasonKey === 'recommendation.reason.recent_reader_activity' ? text.guessBadgeHot : undefined
}

const localeOf = ({ projectionStatus, locale, sourceLocale }: ExploreRecommendationItem) =>
  projectedLocale(projectionStatus, locale, sourceLocale) ?? undefined

/** Words of a usual length, for what shows until the first answers have come. */
const sampleQueries = ['Leeks', 'A longer one', 'Trains', 'The ferry']
const sampleHot: ExploreHotQuery = { query: 'A query', metric: '', kind: 'query', workId: null, isPopularWork: false }
