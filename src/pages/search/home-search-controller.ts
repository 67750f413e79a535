import { computed, signal } from '@preact/signals'
import { BookTagSelection } from '../../api/explore/book-tag-selection'
import { exploreApi } from '../../api/explore/explore-api'
import {
  BookTagsIgnored,
  type ExploreHotQuery,
  type ExploreSearchResponse,
  type ExploreWorkCard,
} from '../../api/explore/explore-lists'
import { bookWishApi } from '../../api/home/book-wish-api'
import { i18nLanguageApi } from '../../api/languages/i18n-language-api'
import type { ChosenLanguages } from '../../common/book-tags/book-tag-filter-controller'
import { BookTagFilterSheet } from '../../common/book-tags/book-tag-filter-sheet'
import { bookTagsAvailable, giveUpBookTags } from '../../common/book-tags/book-tag-labels'
import { PagedList } from '../../common/lists/paged-list'
import { BookDetailPresenter } from '../../common/works/book-detail-presenter'
import { Behavior } from '../../core/behavior'
import type { BookTagAxis } from '../../core/book-tags'
import { type Read, Superseded } from '../../core/latest'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { backendMessageOr } from '../../net/backend-api-error'
import { localeRevision } from '../../text/i18n-service'
import { SearchSuggestions } from './search-suggestions'

export const searchResultTabs = ['overview', 'books', 'collections', 'users'] as const
export type SearchResultTab = (typeof searchResultTabs)[number]

/** What the reader has asked for. A new one is made for every search, so that answers can be told apart. */
interface Question {
  readonly query: string
  /** From where the query came. */
  readonly source: 'typed' | 'history' | 'hot'
  readonly bookTags: BookTagSelection
  readonly languages: ChosenLanguages
}

const nothing: Question = { query: '', source: 'typed', bookTags: BookTagSelection.none, languages: new Map() }

const asksNothing = ({ query, bookTags, languages }: Question) =>
  query === '' && BookTagSelection.isEmpty(bookTags) && languages.size === 0

/** Filters are taken away several in a row; the server is asked once, this much after the last one, in milliseconds. */
const removalPause = 220

/** Looks for works once the reader says so, never while they type. */
export class HomeSearchController extends PageController {
  private readonly api = find(exploreApi)
  private readonly loads = this.latest()
  private readonly question = signal(nothing)
  private pause = 0
  readonly input = signal('')
  readonly resultTab = signal<SearchResultTab>('overview')
  readonly suggestions = new SearchSuggestions(this.latest(), this.latest())
  readonly works = new PagedList<ExploreWorkCard, ExploreSearchResponse>(
    this.loads,
    (cursor) => this.page(cursor),
    ({ workId }) => workId,
    { startsLater: true },
  )

  constructor() {
    super()
    this.watch(() => this.loads.failure.value, this.dropIgnoredTags)
    this.watch(localeRevision, () => void this.search())
  }

  protected override onReady(): void {
    void this.suggestions.load()
  }

  readonly submittedQuery = computed(() => this.question.value.query)
  readonly bookTags = computed(() => this.question.value.bookTags)
  readonly languages = computed(() => this.question.value.languages)
  readonly hasSubmitted = computed(() => !asksNothing(this.question.value))

  /** Whether the works come first, before the offer to look for the book. Later pages don't move it. */
  readonly hasDirectHit = computed(() => {
    const query = this.submittedQuery.value.toLowerCase()
    const found = this.works.first.value?.items ?? []
    return (
      query !== '' && found.some((work) => [work.title, work.author].some((it) => it.toLowerCase().includes(query)))
    )
  })

  /** Tags alone name no book that could be wished for. */
  readonly canWish = computed(
    () =>
      find(bookWishApi).contractProposalsEnabled &&
      this.submittedQuery.value !== '' &&
      BookTagSelection.isEmpty(this.bookTags.value),
  )

  /** The server's own words for why nothing can be shown; null when it has none. */
  readonly resultMessage = computed(() => {
    const failure = this.works.failure.value
    return failure && (backendMessageOr(failure, '') || null)
  })

  submit = (text: string, source: Question['source'] = 'typed'): void => {
    const query = text.trim()
    const question = { ...this.question.peek(), query, source }
    if (asksNothing(question)) return
    this.input.value = query
    if (query !== this.submittedQuery.peek()) this.resultTab.value = 'overview'
    if (query) this.suggestions.remember(query)
    void this.search(question)
  }

  retry = (): void => void this.search()

  clearInput = (): void => {
    this.input.value = ''
    this.resultTab.value = 'overview'
    void this.search({ ...this.question.peek(), query: '' })
  }

  openHot = (hot: ExploreHotQuery, position: number): void => {
    const { workId } = hot
    if (hot.isPopularWork && workId) {
      Behavior.cardClick('search_hot', 'work', { position, workId })
      void BookDetailPresenter.openPage(workId)
    } else this.submit(hot.query, 'hot')
  }

  openWork = (work: ExploreWorkCard): void => {
    const { workId } = work
    const place = this.works.items.peek().findIndex((work) => work.workId === workId)
    const position = Math.min(Math.max(place, 0), 1000)
    const q = this.submittedQuery.peek() || undefined
    Behavior.track('search_result_click', { workId, properties: { position, result_type: 'work', q } })
    void BookDetailPresenter.openPage(workId, work)
  }

  openFilter = async (): Promise<void> => {
    const { query, bookTags, languages } = this.question.peek()
    const applied = await BookTagFilterSheet.show({
      tags: bookTags,
      showCounts: query === '',
      showTags: bookTagsAvailable.peek(),
      languages,
      loadLanguages: () => find(i18nLanguageApi).languages().ask(),
    })
    if (!applied || this.isClosed) return
    const isSame = BookTagSelection.equals(applied.tags, bookTags) && sameLanguages(applied.languages, languages)
    if (isSame) return
    const filter_value = BookTagSelection.asOneText(applied.tags)
    Behavior.track('filter_apply', { properties: { surface: 'search', filter_key: 'book_tags', filter_value } })
    this.filter({ bookTags: applied.tags, languages: applied.languages })
  }

  removeBookTag = (axis: BookTagAxis, key: string): void => {
    const { bookTags } = this.question.peek()
    if (BookTagSelection.contains(bookTags, axis, key))
      this.filter({ bookTags: BookTagSelection.toggle(bookTags, axis, key) }, removalPause)
  }

  removeLanguage = (code: string): void => {
    const others = [...this.question.peek().languages].filter(([it]) => it !== code)
    this.filter({ languages: new Map(others) }, removalPause)
  }

  clearFilters = (): void => this.filter({ bookTags: BookTagSelection.none, languages: new Map() }, removalPause)

  private filter(changes: Partial<Question>, pause = 0): void {
    const question = { ...this.question.peek(), ...changes }
    if (asksNothing(question)) this.resultTab.value = 'overview'
    void this.search(question, pause)
  }

  private async search(question = this.question.peek(), pause = 0): Promise<void> {
    this.question.value = question
    this.pause = pause
    this.works.clear()
    if (asksNothing(question)) return
    await this.works.load()
    const found = this.works.first.peek()
    if (question !== this.question.peek() || question.query === '' || !found) return
    const { query: q, source } = question
    Behavior.track('search_submit', { properties: { q, source, scope: 'works', result_count: found.items.length } })
  }

  private page(cursor?: string): Read<ExploreSearchResponse> {
    const { query, bookTags, languages } = this.question.peek()
    const sourceLocale = [...languages.keys()].sort().join(',')
    const read = this.api.search({ query, sourceLocale, bookTags, cursor })
    return cursor || this.pause === 0 ? read : askedAfter(this.pause, read)
  }

  private dropIgnoredTags = (failure: unknown): void => {
    if (!(failure instanceof BookTagsIgnored)) return
    giveUpBookTags()
    this.filter({ bookTags: BookTagSelection.none })
  }
}

const sameLanguages = (one: ChosenLanguages, other: ChosenLanguages) =>
  JSON.stringify([...one].sort()) === JSON.stringify([...other].sort())

/** Waits first, and then asks only if that is still wanted. */
const askedAfter = <T>(pause: number, { kept, ask }: Read<T>): Read<T> => ({
  kept,
  ask: async (isCurrent) => {
    await new Promise((resolve) => setTimeout(resolve, pause))
    if (isCurrent?.() === false) throw new Superseded()
    return ask(isCurrent)
  },
})
