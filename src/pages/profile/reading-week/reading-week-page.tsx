import { signal } from '@preact/signals'
import { readerReadingHistoryApi } from '../../../api/reader/reader-reading-history-api'
import type { ReaderWeeklyReadingStats } from '../../../api/reader/reading-stats'
import { find } from '../../../core/registry'
import { PageController } from '../../../navigation/page-controller'
import { type PageProps, pageModule } from '../../../navigation/route'
import { listenToLifecycle } from '../../../platform/app-lifecycle'
import { VarnelReadingWeekPageText } from '../../../text/groups/profile/reading-week-text'
import { useText } from '../../../text/use-text'
import { VarnelPage } from '../../../ui/page/varnel-page'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { readingWeekOf, totalOf } from './reading-week'
import { ReadingWeekCalendar } from './reading-week-calendar'
import { ReadingWeekChart } from './reading-week-chart'
import styles from './reading-week-page.module.css'
import { ReadingWeekTicket, type Sticker } from './reading-week-ticket'

/** On which days somebody read this week, how long and what. */
class ReadingWeekController extends PageController {
  private readonly api = find(readerReadingHistoryApi)
  readonly loads = this.latest()
  readonly stats = signal<ReaderWeeklyReadingStats | null>(null)

  constructor() {
    super()
    void this.load()
    // It may be another day, or another week.
    this.onClose(listenToLifecycle({ resumed: () => void this.refresh() }))
  }

  load = (): Promise<void> => this.loads.show(this.api.weeklyStats(), this.take)

  /** False when it failed while there is something to show. */
  refresh = async (): Promise<boolean> => {
    await this.loads.run(this.api.weeklyStats().ask, this.take)
    return this.loads.failure.peek() === null || !this.stats.peek()
  }

  private take = (stats: ReaderWeeklyReadingStats) => {
    this.stats.value = stats
  }
}

type Props = PageProps<ReadingWeekController>

function ReadingWeekPage({ controller }: Props) {
  const text = useText(VarnelReadingWeekPageText)
  const refresh = async () => {
    if (!(await controller.refresh())) VarnelToast.show(text.refreshFailed)
  }
  return (
    <VarnelPage title={text.title} backLabel={text.back} gap={24} onRefresh={refresh}>
      <Content controller={controller} />
    </VarnelPage>
  )
}

function Content({ controller }: Props) {
  const text = useText(VarnelReadingWeekPageText)
  const stats = controller.stats.value
  if (stats) return <Week stats={stats} />
  if (!controller.loads.busy.value && controller.loads.failure.value) {
    const retry = { label: text.retry, onPress: () => void controller.load() }
    return <VarnelPageState drawing="letter" title={text.loadFailed} action={retry} />
  }
  return (
    <VarnelSkeletonGroup>
      <div class={styles.skeleton}>
        <VarnelSkeleton height={190} />
        <VarnelSkeleton height={84} />
        <VarnelSkeleton height={220} />
      </div>
    </VarnelSkeletonGroup>
  )
}

function Week({ stats }: { readonly stats: ReaderWeeklyReadingStats }) {
  const text = useText(VarnelReadingWeekPageText)
  const week = readingWeekOf(stats, new Date())
  const readDays = week.filter(({ isRead }) => isRead).length
  const { lifetime } = stats
  const sides: Readonly<Record<'week' | 'lifetime', readonly Sticker[]>> = {
    week: [
      [text.sticker('time'), text.duration(totalOf(week))],
      [text.sticker('days'), text.days(readDays)],
      [text.sticker('books'), `${stats.workCount}`],
      [text.sticker('finished'), `${stats.finishedWorkCount}`],
      [text.sticker('highlights'), `${stats.highlightCount}`],
      [text.sticker('notes'), `${stats.noteCount}`],
    ],
    lifetime: [
      [text.sticker('time'), text.hours(Math.floor(lifetime.totalSeconds / 3600))],
      [text.sticker('days'), text.days(lifetime.readingDays)],
      [text.sticker('books'), `${lifetime.workCount}`],
      [text.sticker('finished'), `${lifetime.finishedWorkCount}`],
      [text.sticker('highlights'), `${lifetime.highlightCount}`],
      [text.sticker('notes'), `${lifetime.noteCount}`],
    ],
  }
  return (
    <>
      <ReadingWeekCalendar week={week} stats={stats} />
      {readDays === 0 ? (
        <p class={styles.empty}>{text.empty}</p>
      ) : (
        <>
          <ReadingWeekTicket sides={sides} />
          <ReadingWeekChart week={week} stats={stats} />
        </>
      )}
    </>
  )
}

export default pageModule({ page: ReadingWeekPage, controller: () => new ReadingWeekController() })
