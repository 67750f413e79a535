import { exploreApi, type SearchQuestion } from '../../api/explore/explore-api'
import type { ExploreRecommendationListResponse } from '../../api/explore/explore-lists'
import { typeCardKeys } from '../../api/explore/type-card-kind'
import { ListBody } from '../../common/lists/list-body'
import { PagedList } from '../../common/lists/paged-list'
import type { WorkListArgs } from '../../common/route-arguments/explore-routes'
import { ExploreWorkRow, type ListedWork, sampleWork } from '../../common/works/explore-work-row'
import { type RecommendationAttribution, readerEventReporter } from '../../common/works/reader-event-reporter'
import { Seen } from '../../common/works/seen'
import { type Read, readAs } from '../../core/latest'
import type { Page } from '../../core/model'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelExplorePageText } from '../../text/groups/explore/explore-text'
import { VarnelExploreWorkListPageText } from '../../text/groups/explore/explore-work-list-text'
import { useText } from '../../text/use-text'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import styles from './explore-lists.module.css'

interface WorkListItem extends ListedWork {
  /** Of a work that was recommended to the reader. */
  readonly attribution?: RecommendationAttribution | null
}

interface WorkListAnswer extends Page<WorkListItem> {
  /** How many works there are on all pages, where the server knows. */
  readonly total: number | null
}

const orders = { ranking: 'popular', recentUpdates: 'latest', topRated: 'rating' } as const

/** One flat list of works: chosen for the reader, or the catalogue's by one order or genre. */
export class WorkListController extends PageController {
  private readonly api = find(exploreApi)
  private readonly reporter = find(readerEventReporter)
  readonly list

  constructor(readonly args: WorkListArgs) {
    super()
    this.list = new PagedList(this.latest(), this.page, ({ workId }) => workId)
  }

  get count(): number {
    return this.list.first.value?.total ?? this.list.items.value.length
  }

  reportSeen = ({ attribution = null }: WorkListItem) => void this.reporter.reportSeen(attribution)
  reportClick = ({ attribution = null }: WorkListItem) => void this.reporter.reportClick(attribution)

  private page = (cursor?: string): Read<WorkListAnswer> => {
    const { kind, category } = this.args
    if (kind === 'daily') return readAs(this.api.recommendations('personalized', 50), this.attributed)
    const question: SearchQuestion =
      kind === 'category' ? { categoryKey: category && typeCardKeys[category] } : { sort: orders[kind] }
    return readAs(this.api.search({ ...question, cursor, limit: 50 }), ({ items, nextCursor, isPaged, total }) => ({
      items,
      nextCursor,
      total: isPaged ? total : null,
    }))
  }

  private attributed = ({ items, requestId, locale }: ExploreRecommendationListResponse): WorkListAnswer => {
    const batch = { requestId, locale, workIds: items.map(({ workId }) => workId) }
    const rows = items.map((item) => ({ ...item, attribution: this.reporter.attributionOf(item.workId, batch) }))
    return { items: rows, nextCursor: null, total: null }
  }
}

function WorkListPage({ controller }: PageProps<WorkListController>) {
  const text = useText(VarnelExploreWorkListPageText)
  const { list, args, count } = controller
  return (
    <VarnelPage title={useTitle(args)} backLabel={text.back} gap={0}>
      {list.items.value.length > 0 && <p class={styles.count}>{text.count({ count })}</p>}
      <div class={styles.rows}>
        <ListBody
          list={list}
          sample={sampleWork}
          text={text}
          empty={{ drawing: 'shelf', title: text.empty }}
          row={(work: WorkListItem) => (
            <Seen
              key={work.workId}
              of={work.attribution ? `${work.attribution.requestId} ${work.workId}` : null}
              onSeen={() => controller.reportSeen(work)}
            >
              <ExploreWorkRow
                work={work}
                onTap={() => controller.reportClick(work)}
                data-key={`explore-work-${work.workId}`}
              />
            </Seen>
          )}
        />
      </div>
    </VarnelPage>
  )
}

function useTitle({ kind, category }: WorkListArgs): string {
  const page = useText(VarnelExploreWorkListPageText)
  const text = useText(VarnelExplorePageText)
  if (kind === 'daily') return text.dailyRecommendationTitle
  if (kind === 'category') return category ? text.typeCardTitle(category) : page.title
  return text.recommendationCardTitle(kind)
}

/** For an address that doesn't say which works. */
function NothingToList() {
  const text = useText(VarnelExploreWorkListPageText)
  return (
    <VarnelPage title={text.title} backLabel={text.back}>
      <VarnelPageState drawing="shelf" title={text.invalidArgs} />
    </VarnelPage>
  )
}

const Either = ({ controller }: PageProps) =>
  controller instanceof WorkListController ? <WorkListPage controller={controller} /> : <NothingToList />

export default pageModule({
  page: Either,
  controller: (args: WorkListArgs | undefined) => (args ? new WorkListController(args) : new PageController()),
})
