import { computed } from '@preact/signals'
import type { PersonalLibraryUnitSummary } from '../../../api/own-books/library-book'
import type { PersonalLibraryCacheStatus } from '../../../common/own-books/library-offline'
import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import { find } from '../../../core/registry'
import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../../ui/sheets/varnel-sheet-header'
import type { PersonalLibraryReaderController } from '../../session/own-books/personal-library-reader-controller'
import { ReaderDirectoryList } from '../directory/directory-list'
import type { ReaderDirectoryEntry } from '../directory/directory-rows'
import { showBookSearch } from '../search/show-book-search'
import styles from './personal-library-directory-sheet.module.css'

/** The units of an own book, and how much of it is on the device. */
export const PersonalLibraryDirectorySheet = {
  /** Ends when it is closed, before the reader is led to what they chose. */
  async show(controller: PersonalLibraryReaderController): Promise<void> {
    const { core } = controller
    const choice = await VarnelSheet.show<() => void>(
      ({ close }) => <Directory controller={controller} leave={close} />,
      { height: 'calc(100dvh - var(--safe-top) - 56px)', padding: '32px 0 0', closeWhen: core.isLost },
    )
    choice?.()
  },
}

interface DirectoryProps {
  readonly controller: PersonalLibraryReaderController
  readonly leave: (choice: () => void) => void
}

function Directory({ controller, leave }: DirectoryProps) {
  const { core, turns } = controller
  const text = useText(PersonalLibraryText)
  const { isSearchEnabled, offline } = find(personalLibrarySession)
  // Who closes the search without a find is back among the units.
  const search = async () => {
    const go = await showBookSearch(
      controller,
      computed(() => core.isLost.value || !isSearchEnabled.value),
    )
    if (go) leave(go)
  }
  const { book, units = [] } = core.detail.value ?? {}
  const status = offline.cacheStatusOf(core.bookId)
  const entryOf = ({ unitId, unitNo, title, displayCount }: PersonalLibraryUnitSummary): ReaderDirectoryEntry => ({
    id: unitId,
    number: unitNo,
    title: text.unitLabel(title, unitNo),
    locale: title ? book?.sourceLocale || null : null,
    readingMinutes: null,
    detail: displayCount > 0 ? text.charCount({ count: displayCount }) : '',
    isLocked: false,
    groupTitle: null,
    parentId: null,
    depth: 0,
  })
  return (
    <>
      <div class={styles.header}>
        <VarnelSheetHeader title={book?.title ?? ''} compact />
      </div>
      <ReaderDirectoryList
        entries={units.map(entryOf)}
        currentId={core.chapter.value?.chapterId ?? null}
        onSelect={(unitId) => leave(() => void turns.openChapter(unitId))}
        onSearchWork={isSearchEnabled.value ? () => void search() : undefined}
        header={status && <CacheRow bookId={core.bookId} status={status} />}
        isMuted={(unitId) => status !== null && !status.complete && !status.cachedUnitIds.has(unitId)}
      />
    </>
  )
}

interface CacheRowProps {
  readonly bookId: string
  readonly status: PersonalLibraryCacheStatus
}

function CacheRow({ bookId, status }: CacheRowProps) {
  const text = useText(PersonalLibraryText)
  const { cachedUnitIds, totalUnits, complete, caching } = status
  const isBusy = caching && !complete
  const label = complete ? text.cacheDone : isBusy ? text.caching : text.cacheAll
  return (
    <div class={styles.cache}>
      <span class={styles.progress} data-key="personal-library-cache-progress">
        {text.cacheProgress({ cached: cachedUnitIds.size, total: totalUnits })}
      </span>
      <VarnelButton
        label={label}
        variant="plain"
        size="small"
        loading={isBusy}
        onPressed={complete || isBusy ? undefined : () => find(personalLibrarySession).offline.cacheWholeBook(bookId)}
        data-key="personal-library-cache-all"
      />
    </div>
  )
}
