import { useMemo } from 'preact/hooks'
import type { ReaderWorkChapter } from '../../../api/works/reader-work'
import { VarnelReaderDirectoryText } from '../../../text/groups/reader/directory-text'
import { VarnelReaderTypographyText } from '../../../text/groups/reader/typography-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelBookCover } from '../../../ui/covers/varnel-book-cover'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { useSoon } from '../../../ui/layout/use-soon'
import { type SheetContentProps, VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../../ui/sheets/varnel-sheet-header'
import type { TextDirection } from '../../look/text-style'
import { type ReaderDirectorySpot, readerDirectoryEntries } from './directory-entries'
import { ReaderDirectoryList } from './directory-list'
import styles from './directory-panel.module.css'

interface WorkCard {
  readonly title: string
  readonly titleDirection?: TextDirection
  readonly coverUrl: string | null
  /** Leads to the page about the work. */
  readonly onOpenWork: () => void
}

export interface ReaderDirectoryPanelOptions extends WorkCard {
  readonly chapters: readonly ReaderWorkChapter[]
  readonly displayNumbers: ReadonlyMap<string, number>
  readonly currentChapterId: string | null
  /** Whether the pages of a printed edition are listed; they belong to the original text. */
  readonly showsPrintedPages: boolean
  readonly onSelectChapter: (chapterId: string) => void
  readonly onSelectSpot: (spot: ReaderDirectorySpot) => void
  /** Searches the text itself, and answers how to go to what was found; without it there is no button for that. */
  readonly onSearchWork?: () => Promise<(() => void) | undefined>
}

/** Opens the table of contents of a work. Ends when it is closed, before what the reader chose is done. */
export async function showReaderDirectory(options: ReaderDirectoryPanelOptions): Promise<void> {
  const Content = ({ close }: SheetContentProps<() => void>) => <DirectoryPanel {...options} leave={close} />
  const height = 'calc(100dvh - var(--safe-top) - 56px)'
  const choice = await VarnelSheet.show<() => void>(Content, { height, padding: '32px 0 0' })
  choice?.()
}

function DirectoryPanel(props: ReaderDirectoryPanelOptions & { readonly leave: (choice: () => void) => void }) {
  const { chapters, displayNumbers, showsPrintedPages, leave, onSearchWork } = props
  const text = useText(VarnelReaderDirectoryText)
  const typography = useText(VarnelReaderTypographyText)
  const { entries, spots } = useMemo(() => {
    const printedPage = showsPrintedPages ? (label: string) => typography.printedPage({ label }) : null
    return readerDirectoryEntries(chapters, { displayNumbers, printedPage })
  }, [chapters, showsPrintedPages])
  // Who closes the search without a find is back among the chapters.
  const search = async () => {
    const go = await onSearchWork?.()
    if (go) leave(go)
  }
  return (
    <>
      <div class={styles.header}>
        <VarnelSheetHeader title={text.title} compact />
      </div>
      {useSoon() && (
        <ReaderDirectoryList
          entries={entries}
          currentId={props.currentChapterId}
          onSelect={(id) => {
            const spot = spots.get(id)
            leave(() => (spot ? props.onSelectSpot(spot) : props.onSelectChapter(id)))
          }}
          onSearchWork={onSearchWork && (() => void search())}
          header={<WorkEntryCard {...props} onOpenWork={() => leave(props.onOpenWork)} />}
        />
      )}
    </>
  )
}

const WorkEntryCard = ({ title, titleDirection, coverUrl, onOpenWork }: WorkCard) => (
  <VarnelPressable class={styles.card} onTap={onOpenWork} data-key="reader-directory-work-entry">
    <VarnelBookCover imageUrl={coverUrl} title={title} width={44} />
    <span class={styles.words}>
      <span class={styles.title} dir={titleDirection}>
        {title}
      </span>
      <span class={styles.subtitle}>{useText(VarnelReaderDirectoryText).workEntrySubtitle}</span>
    </span>
    <VarnelIcon name="chevronRight" size={20} color="var(--text-tertiary)" />
  </VarnelPressable>
)
