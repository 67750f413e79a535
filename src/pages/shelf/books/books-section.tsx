import { applicationTab } from '../../../common/application-tab'
import { importLimits } from '../../../common/own-books/import-limits'
import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import { find } from '../../../core/registry'
import { VarnelNavText } from '../../../text/groups/app/nav-text'
import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { VarnelShelfPageText } from '../../../text/groups/shelf/shelf-text'
import { useText } from '../../../text/use-text'
import { PullToRefresh } from '../../../ui/lists/pull-to-refresh'
import { VarnelSelect } from '../../../ui/select/varnel-select'
import type { VarnelShelfBook } from '../../../ui/shelf/varnel-shelf-book-tile'
import { VarnelWoodShelfGrid } from '../../../ui/shelf/varnel-wood-shelf-grid'
import { VarnelGhost } from '../../../ui/states/varnel-ghost'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { openImportMenu } from '../import-menu'
import { ReminderCard } from '../reminders/reminder-card'
import type { ShelfController } from '../shelf-controller'
import { ShelfFilterBar } from '../shelf-filter-bar'
import styles from '../shelf-page.module.css'
import { offerBook } from './book-menu'
import { ImportRows } from './import-rows'
import { canRemove, type ShelfBookEntry, shelfBookSorts } from './shelf-books'

interface Props {
  readonly controller: ShelfController
}

/** The reader's books on their boards, with what is new in them. */
export function BooksSection({ controller }: Props) {
  const text = useText(VarnelShelfPageText)
  const { refreshFailed } = useText(PersonalLibraryText)
  const { books, reminders, manager } = controller
  const hasNews = reminders.ofWorks.value.length > 0 && !manager.isOn.value && books.filter.value !== 'imported'
  return (
    <>
      <PullToRefresh onRefresh={controller.refreshBooks} />
      <div class={styles.section}>
        <ShelfFilterBar
          filters={books.filters.value}
          chosen={books.filter.value}
          label={text.bookFilter}
          onChosen={books.choose}
          trailing={
            <VarnelSelect
              look="text"
              items={shelfBookSorts}
              value={books.sort.value}
              itemLabel={text.bookSort}
              onChanged={books.sortBy}
              data-key="shelf-sort"
            />
          }
        />
        {!manager.isOn.value && <ImportRows controller={controller} />}
        {books.hasFailed.value && books.visible.value.length > 0 && <p class={styles.note}>{refreshFailed}</p>}
        {hasNews && (
          <ReminderCard
            reminders={reminders.ofWorks.value}
            onOpen={controller.openReminder}
            onClear={() => void reminders.clear(reminders.ofWorks.peek())}
            onViewAll={controller.openAllReminders}
          />
        )}
        <Boards controller={controller} />
      </div>
    </>
  )
}

const nothing = () => {}
const goExploring = () => {
  applicationTab.value = 'explore'
}
const ghosts = Array.from({ length: 6 }, (_, place): VarnelShelfBook => {
  const title = 'A book of some words'
  return { id: String(place), title, semanticLabel: title, subtitle: '50%' }
})

function Boards({ controller }: Props) {
  const text = useText(VarnelShelfPageText)
  const library = useText(PersonalLibraryText)
  const { explore } = useText(VarnelNavText)
  const { books, manager } = controller
  const entries = books.visible.value

  if (books.isLoading.value || controller.isRestAwaited.value) {
    return (
      <VarnelGhost>
        <VarnelWoodShelfGrid books={ghosts} showSubtitle onTap={nothing} keyPrefix="ghost-" />
      </VarnelGhost>
    )
  }
  if (entries.length === 0 && books.hasFailed.value) {
    const retry = { label: text.retry, onPress: () => void books.load(), 'data-key': 'shelf-retry' }
    return <VarnelPageState drawing="letter" title={text.loadFailed} action={retry} />
  }
  if (entries.length === 0 && books.filter.value === 'imported') {
    const capabilities = books.canImport.value && find(personalLibrarySession).catalogue.capabilities.value
    const limits = capabilities ? library.limits(importLimits(capabilities)) : undefined
    const bringOne = { label: text.importAction, onPress: () => void openImportMenu(controller) }
    return <VarnelPageState drawing="shelf" title={library.emptyTitle} message={limits} action={bringOne} />
  }
  if (entries.length === 0 && books.filter.value !== 'all') {
    return <VarnelPageState drawing="shelf" title={text.savedBooksEmptyFiltered} />
  }
  if (entries.length === 0) {
    const findSome = { label: explore, onPress: goExploring, 'data-key': 'shelf-explore' }
    return <VarnelPageState drawing="shelf" title={text.savedBooksEmpty} action={findSome} />
  }

  const progressLabel = (progress: number | null) => {
    if (progress === null) return null
    if (progress >= 1) return text.savedBookProgressFinished
    return text.savedBookProgress({ percent: progress <= 0 ? 0 : Math.max(1, Math.round(progress * 100)) })
  }
  const { coverOf } = find(personalLibrarySession).pictures
  const bookOf = (entry: ShelfBookEntry): VarnelShelfBook => {
    const { key, title, author, coverUrl, progress, own } = entry
    return {
      id: key,
      title,
      coverUrl,
      coverImage: own && coverOf(own),
      coverTitle: title,
      // Of some hundred books only those in sight need their words.
      get subtitle() {
        return progressLabel(progress)
      },
      badge: own && (own.isOwner ? text.savedBookImportedBadge : library.shareReceivedBadge),
      selected: manager.isOn.value && canRemove(entry) ? manager.isChosen(key) : null,
      get semanticLabel() {
        return text.savedBookSemanticLabel({
          title,
          author: author.trim() || library.unknownAuthor,
          progress: this.subtitle ?? text.savedBookProgressUnread,
        })
      },
    }
  }
  const entryOf = (key: string) => entries.find((entry) => entry.key === key)!
  return (
    <VarnelWoodShelfGrid
      books={entries.map(bookOf)}
      showSubtitle
      onTap={(key) => (manager.isOn.peek() ? manager.toggle(key) : void controller.openBook(entryOf(key)))}
      onLongPress={manager.isOn.value ? undefined : (key) => void offerBook(controller, entryOf(key))}
      keyPrefix="shelf-book-"
    />
  )
}
