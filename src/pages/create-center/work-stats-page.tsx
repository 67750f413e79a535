import { signal } from '@preact/signals'
import { authorWorkApi } from '../../api/publishing/author-work-api'
import type { AuthorWorkStats } from '../../api/publishing/author-work-stats'
import { SectionHeader } from '../../common/authoring/section-header'
import type { CreatorWorkStatsArgs } from '../../common/route-arguments/create-center-routes'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { type PageProps, pageModule } from '../../navigation/route'
import { backendMessageOr } from '../../net/backend-api-error'
import { VarnelFormat } from '../../text/format'
import { VarnelFormatText } from '../../text/format-text'
import { VarnelCreatorWorkDetailPageText } from '../../text/groups/create-center/creator-work-detail-text'
import { VarnelCreatorWorkStatsPageText } from '../../text/groups/create-center/creator-work-stats-text'
import { VarnelReaderChapterHeadingText } from '../../text/groups/reader/chapter-heading-text'
import { useText } from '../../text/use-text'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { PullToRefresh } from '../../ui/lists/pull-to-refresh'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../ui/states/varnel-skeleton-group'
import { VarnelTabs } from '../../ui/tabs/varnel-tabs'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import styles from './work-stats-page.module.css'

const periods = ['allTime', 'week', 'month'] as const
type Period = (typeof periods)[number]

class WorkStatsController extends PageController {
  private readonly loads = this.latest()
  readonly stats = signal<AuthorWorkStats | null>(null)
  readonly period = signal<Period>('allTime')

  constructor(readonly args: CreatorWorkStatsArgs) {
    super()
    void this.load()
  }

  get failure() {
    return this.stats.value || this.loads.busy.value ? null : this.loads.failure.value
  }

  load = (): Promise<void> =>
    this.loads.show(find(authorWorkApi).stats(this.args.workId), (stats) => {
      this.stats.value = stats
    })

  /** False when what shows is that of the last time. */
  refresh = async (): Promise<boolean> => {
    await this.loads.run(find(authorWorkApi).stats(this.args.workId).ask, (stats) => {
      this.stats.value = stats
    })
    return this.loads.failure.peek() === null
  }
}

type Props = PageProps<WorkStatsController>

function WorkStatsPage({ controller }: Props) {
  const text = useText(VarnelCreatorWorkStatsPageText)
  const { back } = useText(VarnelCreatorWorkDetailPageText)
  const refresh = async () => {
    if (!(await controller.refresh())) VarnelToast.show(text.refreshFailed)
  }
  return (
    <VarnelPage title={text.title} backLabel={back} gap={24}>
      {controller.stats.value && <PullToRefresh onRefresh={refresh} />}
      {controller.args.title.trim() && (
        <p class={styles.title} dir="auto">
          {controller.args.title}
        </p>
      )}
      <Content controller={controller} />
    </VarnelPage>
  )
}

function Content({ controller }: Props) {
  const text = useText(VarnelCreatorWorkStatsPageText)
  const { retry } = useText(VarnelCreatorWorkDetailPageText)
  const { stats, failure, period, args } = controller
  if (failure) {
    const action = { label: retry, onPress: () => void controller.load(), 'data-key': 'work-stats-retry' }
    return <VarnelPageState drawing="letter" title={backendMessageOr(failure, text.loadFailed)} action={action} />
  }
  if (!stats.value) {
    return (
      <VarnelSkeletonGroup>
        <div class={styles.waiting} data-key="creator-work-stats-page-skeleton">
          {[0, 1, 2].map((it) => (
            <VarnelSkeleton key={it} height={88} radius="var(--radius-lg)" />
          ))}
        </div>
      </VarnelSkeletonGroup>
    )
  }
  if (!stats.value.hasActivity) {
    return <VarnelPageState drawing="quill" title={args.isDraft ? text.draftEmpty : text.empty} />
  }
  return (
    <>
      <VarnelTabs
        look="plain"
        items={[text.allTime, text.lastDays({ days: 7 }), text.lastDays({ days: 30 })]}
        index={periods.indexOf(period.value)}
        onChanged={(index) => {
          period.value = periods[index]!
        }}
        data-key="work-stats-period"
      />
      <InPeriod stats={stats.value} period={period.value} />
      <Overall stats={stats.value} />
      <Chapters stats={stats.value} />
    </>
  )
}

type Rows = readonly (readonly [label: string, value: number | string])[]

/** What readers did all the time, or in the last days. */
function InPeriod({ stats, period }: { readonly stats: AuthorWorkStats; readonly period: Period }) {
  const text = useText(VarnelCreatorWorkStatsPageText)
  const { readers, bookshelf, comments } = stats
  const rows: Readonly<Record<Period, readonly [Rows, Rows, Rows]>> = {
    allTime: [
      [[text.totalReaders, readers.total]],
      [[text.shelfTotal, bookshelf.total]],
      [
        [text.workComments, comments.workComments],
        [text.chapterComments, comments.chapterComments],
        [text.paragraphComments, comments.paragraphComments],
      ],
    ],
    week: [
      [
        [text.active7d, readers.active7d],
        [text.newReaders7d, readers.new7d],
      ],
      [[text.added7d, bookshelf.added7d]],
      [[text.added7d, comments.new7d]],
    ],
    month: [
      [
        [text.active30d, readers.active30d],
        [text.newReaders30d, readers.new30d],
      ],
      [[text.added30d, bookshelf.added30d]],
      [[text.added30d, comments.new30d]],
    ],
  }
  const [ofReaders, ofShelves, ofComments] = rows[period]
  return (
    <>
      <Figures title={text.readers} rows={ofReaders} />
      <Figures title={text.bookshelf} rows={ofShelves} />
      <Figures title={text.comments} rows={ofComments} />
    </>
  )
}

/** Whatever the chosen days, this is the work's whole life. */
function Overall({ stats: { readers, ratings, locales } }: { readonly stats: AuthorWorkStats }) {
  const text = useText(VarnelCreatorWorkStatsPageText)
  const hasAverage = ratings.count > 0 && ratings.average !== null
  const nameOf = (locale: string) => {
    const language = VarnelSupportedLanguage.fromLocale(locale)
    if (locale === 'und') return text.unknownLocale
    return language ? VarnelSupportedLanguage.label(language) : locale
  }
  return (
    <>
      <p class={styles.allTime}>{text.allTime}</p>
      <Figures
        title={text.funnel}
        description={text.funnelDescription}
        rows={[
          [text.started, readers.total],
          [text.engaged, readers.engaged],
          [text.finished, readers.finished],
        ]}
      />
      <Figures
        title={text.ratings}
        rows={[
          [text.ratingCount, ratings.count],
          ...(hasAverage ? [[text.ratingAverage, VarnelFormat.decimal(ratings.average!)] as const] : []),
        ]}
      />
      {locales.length > 0 && (
        <Figures
          title={text.locales}
          rows={locales.map(({ locale, readerCount }) => [nameOf(locale), readerCount] as const)}
        />
      )}
    </>
  )
}

function Chapters({ stats: { chapters } }: { readonly stats: AuthorWorkStats }) {
  const text = useText(VarnelCreatorWorkStatsPageText)
  const { ordinal } = useText(VarnelReaderChapterHeadingText)
  const { semanticPair } = useText(VarnelFormatText)
  if (chapters.length === 0) return null
  const nameOf = (chapterNo: number, title: string) => {
    const number = ordinal({ chapter: chapterNo })
    return title.trim() ? semanticPair({ first: number, second: title }) : number
  }
  return (
    <Figures
      title={text.chapters}
      description={text.chapterReach}
      rows={chapters.map(({ chapterNo, title, reachedReaderCount }) => [nameOf(chapterNo, title), reachedReaderCount])}
    />
  )
}

interface FiguresProps {
  readonly title: string
  readonly description?: string
  readonly rows: Rows
}

function Figures({ title, description, rows }: FiguresProps) {
  return (
    <section class={styles.section}>
      <SectionHeader title={title} />
      {description && <p class={styles.description}>{description}</p>}
      <dl class={styles.figures}>
        {rows.map(([label, value], index) => (
          <div key={index} class={styles.row}>
            <dt dir="auto">{label}</dt>
            <dd>{typeof value === 'number' ? VarnelFormat.wholeNumber(value) : value}</dd>
          </div>
        ))}
      </dl>
    </section>
  )
}

export default pageModule({
  page: WorkStatsPage,
  controller: (args: CreatorWorkStatsArgs) => new WorkStatsController(args),
})
