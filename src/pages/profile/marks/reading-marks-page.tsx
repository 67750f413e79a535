import { type PageProps, pageModule } from '../../../navigation/route'
import { VarnelFormat } from '../../../text/format'
import { VarnelFormatText } from '../../../text/format-text'
import { VarnelReadingMarksBookPageText } from '../../../text/groups/profile/reading-marks-book-text'
import { marksSummary, VarnelReadingMarksPageText } from '../../../text/groups/profile/reading-marks-text'
import { VarnelSearchPageText } from '../../../text/groups/search/search-text'
import { useText } from '../../../text/use-text'
import { VarnelBookCover } from '../../../ui/covers/varnel-book-cover'
import { VarnelListCard } from '../../../ui/layout/varnel-list-card'
import { LazyList } from '../../../ui/lists/lazy-list'
import { VarnelPage } from '../../../ui/page/varnel-page'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import { VarnelTabs } from '../../../ui/tabs/varnel-tabs'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { ProfileSearchField } from '../profile-search-field'
import { MarkFilters } from './mark-filters'
import type { ReadingMark } from './reading-mark'
import { ReadingMarkCard } from './reading-mark-card'
import { type MarkedBook, ReadingMarksController } from './reading-marks-controller'
import styles from './reading-marks-page.module.css'

type Props = PageProps<ReadingMarksController>

function ReadingMarksPage({ controller }: Props) {
  const text = useText(VarnelReadingMarksPageText)
  const { refreshFailed } = useText(VarnelReadingMarksBookPageText)
  const refresh = async () => {
    if (!(await controller.refresh())) VarnelToast.show(refreshFailed)
  }
  return (
    <VarnelPage title={text.title} backLabel={text.back} onRefresh={refresh}>
      <Content controller={controller} />
    </VarnelPage>
  )
}

function Content({ controller }: Props) {
  const text = useText(VarnelReadingMarksPageText)
  const { clearInputSemanticLabel } = useText(VarnelSearchPageText)
  if (controller.isLoading.value) return <PageSkeleton />
  if (controller.failure.value) {
    const retry = { label: text.retry, onPress: () => void controller.load() }
    return <VarnelPageState drawing="letter" title={text.loadFailed} action={retry} />
  }
  if (controller.isEmpty.value) return <VarnelPageState drawing="lamp" title={text.empty} />
  return (
    <>
      <VarnelTabs
        look="section"
        items={[text.recentAdded, text.byBook]}
        index={controller.view.value === 'recent' ? 0 : 1}
        onChanged={(index) => {
          controller.view.value = index === 0 ? 'recent' : 'byBook'
        }}
      />
      <ProfileSearchField
        text={controller.search}
        hint={text.searchMarks}
        clearLabel={clearInputSemanticLabel}
        data-key="reading-marks-search"
      />
      <MarkFilters filter={controller.filter} counts={controller.counts.value} />
      <div>
        <Entries controller={controller} />
      </div>
    </>
  )
}

function Entries({ controller }: Props) {
  const { emptyFiltered } = useText(VarnelReadingMarksBookPageText)
  const entries: readonly (ReadingMark | MarkedBook)[] =
    controller.view.value === 'recent'
      ? controller.recent.value
      : controller.books.value.flatMap((book) => [book, ...(controller.isOpen(book) ? book.marks : [])])
  if (entries.length === 0) return <VarnelPageState title={emptyFiltered} compact />
  return (
    <LazyList
      count={entries.length}
      gap={12}
      row={(index) => {
        const entry = entries[index]!
        return 'marks' in entry ? (
          <BookRow key={entry.key} controller={controller} book={entry} />
        ) : (
          <MarkRow key={`${entry.bookKey} ${entry.id}`} mark={entry} />
        )
      }}
    />
  )
}

function MarkRow({ mark }: { readonly mark: ReadingMark }) {
  const text = useText(VarnelReadingMarksPageText)
  const { chapterHeading } = useText(VarnelReadingMarksBookPageText)
  const { listSeparator } = useText(VarnelFormatText)
  const { workTitle, chapterNo, chapterTitle, addedAt } = mark
  const place = [
    workTitle || text.untitled,
    chapterHeading(chapterNo, chapterTitle),
    addedAt ? VarnelFormat.date(addedAt) : text.unknownAddedTime,
  ]
  return (
    <div>
      <p class={styles.place}>{place.join(listSeparator)}</p>
      <ReadingMarkCard mark={mark} />
    </div>
  )
}

function BookRow({ controller, book }: Props & { readonly book: MarkedBook }) {
  const text = useText(VarnelReadingMarksPageText)
  const { title, marks, progress, coverUrl } = book
  const count = (kind: ReadingMark['kind']) => marks.filter((mark) => mark.kind === kind).length
  const details = marksSummary(text, {
    progress,
    highlights: count('highlight') + count('note'),
    notes: count('note'),
    bookmarks: count('bookmark'),
  })
  return (
    <VarnelListCard
      semanticLabel={[text.bookTitle(title), text.marks(marks.length), details].join(' · ')}
      onTap={() => controller.toggleBook(book)}
      data-key={`reading-marks-${book.key}`}
    >
      <span class={styles.book}>
        <VarnelBookCover imageUrl={coverUrl} title={title} width={64} />
        <span class={styles.facts}>
          <span>
            <strong>{VarnelFormat.count(marks.length)}</strong> {text.marksUnit}
          </span>
          <span class={styles.title}>{text.bookTitle(title)}</span>
          <span class={styles.details}>{details}</span>
        </span>
      </span>
    </VarnelListCard>
  )
}

const PageSkeleton = () => (
  <VarnelSkeletonGroup>
    <div class={styles.skeleton}>
      <VarnelSkeleton height={40} />
      <VarnelSkeleton height={44} radius="var(--pill)" />
      {[0, 1, 2, 3].map((row) => (
        <VarnelSkeleton key={row} height={112} radius="var(--radius-lg)" />
      ))}
    </div>
  </VarnelSkeletonGroup>
)

export default pageModule({ page: ReadingMarksPage, controller: () => new ReadingMarksController() })
