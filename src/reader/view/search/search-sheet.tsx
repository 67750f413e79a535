import type { ReadonlySignal } from '@preact/signals'
import type { ReaderWorkContentSearchItem } from '../../../api/works/reader-work-api'
import { backendMessageOr } from '../../../net/backend-api-error'
import { VarnelReaderSearchText } from '../../../text/groups/reader/search-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { LazyList } from '../../../ui/lists/lazy-list'
import { type SheetContentProps, VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../../ui/sheets/varnel-sheet-header'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import type { TextDirection } from '../../look/text-style'
import type { ReaderContentSearch } from '../../session/search/content-search'
import { ReaderSearchResult } from './search-result'
import styles from './search-sheet.module.css'

interface ReaderSearchOptions {
  readonly session: ReaderContentSearch
  /** By the chapter's id, as the table of contents counts. */
  readonly chapterNumbers: ReadonlyMap<string, number>
  /** Of the book's text. */
  readonly direction?: TextDirection
  readonly closeWhen?: ReadonlySignal<boolean>
}

export const ReaderSearchSheet = {
  /** Lets the reader find words in a book. Resolves to the place that they chose. */
  show({ closeWhen, ...options }: ReaderSearchOptions): Promise<ReaderWorkContentSearchItem | undefined> {
    const Content = ({ close }: SheetContentProps<ReaderWorkContentSearchItem>) => (
      <SearchSheet {...options} onSelect={close} />
    )
    const height = 'calc(100dvh - var(--safe-top) - 56px)'
    return VarnelSheet.show(Content, { height, padding: '32px 0 0', closeWhen })
  },
}

interface SearchSheetProps extends Omit<ReaderSearchOptions, 'closeWhen'> {
  readonly onSelect: (found: ReaderWorkContentSearchItem) => void
}

function SearchSheet(props: SearchSheetProps) {
  const { session } = props
  const text = useText(VarnelReaderSearchText)
  const answer = session.answer.value
  const isDone = session.words.value !== '' && !session.isLoading.value && !session.failure.value && answer
  return (
    <>
      <div class={styles.head}>
        <VarnelSheetHeader title={text.title} />
        <VarnelInput
          text={session.query}
          onChanged={session.type}
          hint={text.inputHint}
          leading={<VarnelIcon name="search" size={20} color="var(--text-tertiary)" />}
          trailing={
            session.query.value && (
              <VarnelPressable
                class={styles.clear}
                roomy
                onTap={session.clear}
                aria-label={text.clearInput}
                data-key="reader-search-clear"
              >
                <VarnelIcon name="close" size={16} color="var(--text-tertiary)" />
              </VarnelPressable>
            )
          }
          data-key="reader-search-input"
        />
        <div class={styles.facts}>
          <span class={styles.scope}>{session.scope.value.isSource ? text.scopeSource : text.scopeTranslated}</span>
          {isDone && (
            <span role="status">
              {answer.truncated ? text.countTruncated(answer.items.length) : text.count(answer.items.length)}
            </span>
          )}
        </div>
      </div>
      <div class={styles.body}>
        <Results {...props} />
      </div>
    </>
  )
}

function Results({ session, chapterNumbers, direction, onSelect }: SearchSheetProps) {
  const text = useText(VarnelReaderSearchText)
  const failure = session.failure.value
  const items = session.answer.value?.items ?? []
  if (session.words.value === '') return <VarnelPageState compact drawing="lamp" title={text.prompt} />
  if (session.isLoading.value) return <Waiting />
  if (failure) {
    const retry = { label: text.retry, onPress: () => void session.searchNow() }
    return <VarnelPageState compact title={backendMessageOr(failure, text.loadFailed)} action={retry} />
  }
  if (items.length === 0) return <VarnelPageState compact drawing="lamp" title={text.empty} />
  return (
    <div data-key="reader-search-results">
      <LazyList
        count={items.length}
        row={(index) => {
          const found = items[index]!
          const number = chapterNumbers.get(found.chapterId) ?? found.chapterNo
          return (
            <ReaderSearchResult
              key={index}
              found={found}
              chapterNumber={number}
              direction={direction}
              onTap={() => onSelect(found)}
            />
          )
        }}
      />
    </div>
  )
}

const Waiting = () => (
  <VarnelSkeletonGroup>
    <div class={styles.waiting} data-key="reader-search-skeleton">
      <VarnelSkeleton height={48} />
      <VarnelSkeleton height={48} />
      <VarnelSkeleton height={48} />
    </div>
  </VarnelSkeletonGroup>
)
