import { computed, signal } from '@preact/signals'
import { exploreApi } from '../../api/explore/explore-api'
import type { ExploreHotQuery, ExploreRecommendationItem } from '../../api/explore/explore-lists'
import { developerLog } from '../../core/developer-log'
import type { Latest } from '../../core/latest'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { sendAgain } from '../../net/sent'
import { RecentQueries } from './recent-queries'

/** What a reader sees before they have looked for anything. */
export class SearchSuggestions {
  private readonly api = find(exploreApi)
  private readonly recent = new RecentQueries()
  private readonly hot = signal<readonly ExploreHotQuery[] | null>(null)
  private readonly recommended = signal<readonly ExploreRecommendationItem[] | null>(null)

  constructor(
    private readonly hotLoads: Latest,
    private readonly recommendationLoads: Latest,
  ) {}

  readonly recentQueries = computed(() => this.recent.all.value)
  /** Without them the page does as well. */
  readonly hotSearches = computed(() => this.hot.value ?? [])
  readonly recommendations = computed(() => this.recommended.value ?? [])
  readonly failure = computed(() =>
    this.recommended.value || this.recommendationLoads.busy.value ? null : this.recommendationLoads.failure.value,
  )
  /** All sections come at once, so that none pushes another down. */
  readonly isLoading = computed(
    () => !(this.hot.value || this.hotLoads.failure.value) || !(this.recommended.value || this.failure.value),
  )

  load = async (): Promise<void> => {
    await Promise.all([
      this.recommendationLoads.show(this.api.recommendations(), ({ items }) => {
        this.recommended.value = items
      }),
      this.hotLoads.show(this.api.hotSearches(), (queries) => {
        this.hot.value = queries
      }),
    ])
  }

  remember = (query: string): void => this.recent.add(query)

  /** Here, and in what the server has kept of the account's searches. */
  clearRecentQueries = async (): Promise<void> => {
    this.recent.clear()
    if (!find(localStorageService).hasStoredSession) return
    const sent = await sendAgain(() => this.api.deleteRecentSearchQueries())
    if (sent.end !== 'done') developerLog('HomeSearchController', '搜索接口失败：clearRecentQueries', sent.failure)
  }
}
