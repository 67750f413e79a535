import { BookTagSelection } from '../../api/explore/book-tag-selection'
import type { ExploreWorkCard } from '../../api/explore/explore-lists'
import { requireAccount } from '../../common/guest/guest-gate'
import { ListEnd } from '../../common/lists/list-body'
import { VarnelWorkRow } from '../../common/works/work-row'
import { projectedLocale } from '../../core/projected-locale'
import type { PageProps } from '../../navigation/route'
import { VarnelBookTagText } from '../../text/groups/explore/book-tag-text'
import { VarnelExploreDiscussionText } from '../../text/groups/explore/explore-text'
import { VarnelSearchPageText, VarnelSearchWishText } from '../../text/groups/search/search-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelContainer } from '../../ui/layout/varnel-container'
import { LazyList } from '../../ui/lists/lazy-list'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { openBookWish } from './book-wish-sheet'
import type { HomeSearchController } from './home-search-controller'
import styles from './search-result-view.module.css'
import { SearchSectionTitle } from './search-section-title'
import { openUpload } from './upload-choice'

type Props = PageProps<HomeSearchController>

/** How many works stand on the first tab; the rest is a tap away. */
const mostInOverview = 3

/** The works that were found, and what to do about one that wasn't. */
export function SearchResultView({ controller }: Props) {
  const text = useText(VarnelSearchPageText)
  const { works } = controller
  if (works.isLoading.value) {
    return (
      <VarnelGhost>
        <div class={styles.rows}>
          {[0, 1, 2, 3].map((place) => (
            <VarnelWorkRow key={place} {...sampleWork} />
          ))}
        </div>
      </VarnelGhost>
    )
  }
  if (works.failure.value) {
    const retry = { label: text.retry, onPress: controller.retry, 'data-key': 'search-retry' }
    return <VarnelPageState drawing="letter" title={controller.resultMessage.value ?? text.loadFailed} action={retry} />
  }
  const wish = controller.canWish.value && <SearchWishCard query={controller.submittedQuery.value} />
  const isWishFirst = !controller.hasDirectHit.value
  return (
    <div class={styles.found}>
      {works.isEmpty.value && <NothingFound controller={controller} />}
      {isWishFirst && wish}
      {!works.isEmpty.value && <Works controller={controller} />}
      {!isWishFirst && wish}
    </div>
  )
}

function NothingFound({ controller }: Props) {
  const { empty } = useText(VarnelSearchPageText)
  const { noResults } = useText(VarnelBookTagText)
  const query = controller.submittedQuery.value
  const isByQuery = query !== '' && BookTagSelection.isEmpty(controller.bookTags.value)
  return (
    <div class={styles.nothing}>
      <VarnelPageState drawing="shelf" title={isByQuery ? empty({ query }) : noResults} />
    </div>
  )
}

function Works({ controller }: Props) {
  const text = useText(VarnelSearchPageText)
  const { viewAll } = useText(VarnelExploreDiscussionText)
  const { works, resultTab } = controller
  const items = works.items.value
  const row = (work: ExploreWorkCard) => <SearchWorkRow key={work.workId} work={work} controller={controller} />
  if (resultTab.value === 'books') {
    return (
      <div class={styles.rows}>
        <LazyList count={items.length} row={(place) => row(items[place]!)} />
        <ListEnd list={works} text={text} />
      </div>
    )
  }
  const showAll = () => {
    resultTab.value = 'books'
  }
  const hasMore = items.length > mostInOverview || works.end.value !== 'end'
  return (
    <section>
      <SearchSectionTitle
        title={text.resultTab('books')}
        action={hasMore ? { label: viewAll, onPress: showAll } : undefined}
      />
      <div class={styles.rows}>{items.slice(0, mostInOverview).map(row)}</div>
    </section>
  )
}

function SearchWorkRow({ work, controller }: Props & { readonly work: ExploreWorkCard }) {
  const { title, author, summary, coverUrl, locale, projectionStatus, sourceLocale, classification } = work
  return (
    <VarnelWorkRow
      title={title}
      author={author}
      summary={summary}
      coverUrl={coverUrl}
      localeTag={projectedLocale(projectionStatus, locale, sourceLocale)}
      sourceLocale={sourceLocale}
      tags={classification ?? undefined}
      query={controller.submittedQuery.value}
      onTap={() => controller.openWork(work)}
      data-key={`search-work-${work.workId}`}
    />
  )
}

/** What else can be done for a book: ask for it, or bring it along. */
function SearchWishCard({ query }: { readonly query: string }) {
  const text = useText(VarnelSearchWishText)
  const wish = () => {
    if (requireAccount('bookWish')) void openBookWish(query)
  }
  return (
    <VarnelContainer background="var(--surface)" line={null} radius={20} data-key="search-wish-card">
      <h2 class={styles.wishTitle}>{text.cardTitle}</h2>
      <p class={styles.wishBody}>{text.cardBody}</p>
      <div class={styles.wishActions}>
        <VarnelButton label={text.cardAction} size="small" onPressed={wish} data-key="search-wish" />
        <VarnelButton
          label={text.uploadAction}
          size="small"
          variant="bordered"
          onPressed={() => void openUpload()}
          data-key="search-upload"
        />
      </div>
    </VarnelContainer>
  )
}

/** Words of a usual length, for the rows that show until the first works have come. */
const sampleWork = {
  title: 'A title of usual length',
  author: 'Somebody',
  summary: 'A summary that says in a sentence or two what the work is about, as most summaries do.',
  sourceLocale: 'en',
}
