import { computed, signal } from '@preact/signals'
import { readerBookmarkSession } from '../../../common/marks/reader-bookmark-session'
import { readerHighlightSession } from '../../../common/marks/reader-highlight-session'
import { ReaderRouteArgs } from '../../../common/route-arguments/reader-route-args'
import type { ReadingMarksBookArgs } from '../../../common/route-arguments/records-routes'
import { find } from '../../../core/registry'
import { navigator } from '../../../navigation/navigator'
import { PageController } from '../../../navigation/page-controller'
import { type PageProps, pageModule } from '../../../navigation/route'
import { VarnelReadingMarksBookPageText } from '../../../text/groups/profile/reading-marks-book-text'
import { VarnelReadingMarksPageText } from '../../../text/groups/profile/reading-marks-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelBookCover } from '../../../ui/covers/varnel-book-cover'
import { VarnelIcon, type VarnelIconName } from '../../../ui/icons/varnel-icon'
import { VarnelPage } from '../../../ui/page/varnel-page'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { exportHighlights } from './export-highlights'
import { gatherMarks } from './gather-marks'
import { MarkFilters } from './mark-filters'
import {
  byPosition,
  groupMarks,
  matchesFilter,
  type ReadingMark,
  type ReadingMarkFilter,
  readingMarkFilters,
  titleOf,
} from './reading-mark'
import { ReadingMarkCard } from './reading-mark-card'
import styles from './reading-marks-book-page.module.css'

/** What somebody has marked in one work, chapter by chapter. */
class ReadingMarksBookController extends PageController {
  private readonly loads = this.latest()
  readonly marks = signal<readonly ReadingMark[] | null>(null)
  readonly filter = signal<ReadingMarkFilter>('all')

  constructor(readonly args: ReadingMarksBookArgs) {
    super()
    void this.load()
    this.watch(
      () => find(readerHighlightSession).revision.value + find(readerBookmarkSession).revision.value,
      () => void this.load(),
    )
  }

  readonly hasFailed = computed(() => !this.marks.value && !this.loads.busy.value && this.loads.failure.value !== null)

  /** An address brings no title along. */
  readonly title = computed(() => this.args.title || titleOf(this.marks.value ?? []))

  readonly counts = computed(() =>
    Object.fromEntries(
      readingMarkFilters.map((name) => [name, (this.marks.value ?? []).filter((it) => matchesFilter(it, name)).length]),
    ),
  )

  readonly chapters = computed(() => {
    const wanted = (this.marks.value ?? []).filter((mark) => matchesFilter(mark, this.filter.value))
    return groupMarks(wanted, ({ chapterId }) => chapterId)
  })

  load = (): Promise<void> =>
    this.loads.run(
      (isWanted) => gatherMarks({ workId: this.args.workId, isWanted }),
      (marks) => {
        this.marks.value = marks.toSorted(byPosition)
      },
    )

  refresh = async (): Promise<boolean> => {
    await this.load()
    return this.loads.failure.peek() === null || !this.marks.peek()
  }

  readOn = (): void => void navigator.push('/reader', new ReaderRouteArgs(this.args.workId))

  export = (): Promise<void> =>
    exportHighlights(async () => ({
      highlights: (this.marks.peek() ?? []).flatMap(({ highlight }) => highlight ?? []),
    }))
}

type Props = PageProps<ReadingMarksBookController>

function ReadingMarksBookPage({ controller }: Props) {
  const text = useText(VarnelReadingMarksBookPageText)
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
  const text = useText(VarnelReadingMarksBookPageText)
  const marks = controller.marks.value
  if (controller.hasFailed.value) {
    const retry = { label: text.retry, onPress: () => void controller.load() }
    return <VarnelPageState drawing="letter" title={text.loadFailed} action={retry} />
  }
  if (!marks) return <VarnelSkeleton height={220} radius="var(--radius-lg)" />
  const chapters = controller.chapters.value
  return (
    <>
      <Head controller={controller} count={marks.length} />
      <MarkFilters filter={controller.filter} counts={controller.counts.value} />
      {chapters.length === 0 && (
        <VarnelPageState title={marks.length === 0 ? text.empty : text.emptyFiltered} compact />
      )}
      {chapters.map((chapter) => {
        const { chapterId, chapterNo, chapterTitle } = chapter[0]
        return (
          <section key={chapterId} class={styles.chapter}>
            <h2>{text.chapterHeading(chapterNo, chapterTitle)}</h2>
            {chapter.map((mark) => (
              <ReadingMarkCard key={mark.id} mark={mark} />
            ))}
          </section>
        )
      })}
    </>
  )
}

function Head({ controller, count }: Props & { readonly count: number }) {
  const text = useText(VarnelReadingMarksBookPageText)
  const { untitled } = useText(VarnelReadingMarksPageText)
  const title = controller.title.value
  return (
    <header class={styles.head}>
      <div class={styles.book}>
        <div>
          <p class={styles.title}>{title || untitled}</p>
          <p class={styles.count}>{text.total(count)}</p>
        </div>
        <VarnelBookCover title={title} width={72} />
      </div>
      <div class={styles.actions}>
        <Action icon="play" label={text.continueReading} onTap={controller.readOn} />
        <Action icon="share" label={text.export} onTap={() => void controller.export()} />
      </div>
    </header>
  )
}

interface ActionProps {
  readonly icon: VarnelIconName
  readonly label: string
  readonly onTap: () => void
}

const Action = ({ icon, label, onTap }: ActionProps) => (
  <VarnelPressable class={styles.action} onTap={onTap}>
    <VarnelIcon name={icon} size={24} />
    {label}
  </VarnelPressable>
)

export default pageModule({
  page: ReadingMarksBookPage,
  controller: (args: ReadingMarksBookArgs) => new ReadingMarksBookController(args),
})
