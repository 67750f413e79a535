import { VarnelBooklistShelfCard } from '../../../common/booklists/booklist-shelf-card'
import { ListBody, ListRefresh } from '../../../common/lists/list-body'
import { navigator } from '../../../navigation/navigator'
import { VarnelShelfPageText } from '../../../text/groups/shelf/shelf-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { ReminderCard } from '../reminders/reminder-card'
import { openBooklist, type ShelfController } from '../shelf-controller'
import { ShelfFilterBar } from '../shelf-filter-bar'
import styles from '../shelf-page.module.css'
import { type ShelfBooklist, shelfBooklistFilters } from './shelf-booklists'

const sample: ShelfBooklist = {
  collectionId: '',
  title: 'A booklist',
  bookCount: 10,
  curator: 'Somebody',
  books: [],
}

const goToPublicBooklists = () => void navigator.push('/explore/booklists')

/** The booklists that the reader follows, and their own. */
export function BooklistsSection({ controller }: { readonly controller: ShelfController }) {
  const text = useText(VarnelShelfPageText)
  const { booklists, reminders } = controller
  const isOwn = booklists.filter.value === 'own'
  const findSome = { label: text.findBooklists, onPress: goToPublicBooklists }
  const row = ({ collectionId, title, bookCount, curator, books }: ShelfBooklist) => (
    <VarnelBooklistShelfCard
      key={collectionId}
      title={title}
      bookCount={bookCount}
      covers={books}
      curator={curator.trim() && text.booklistCurator({ name: curator.trim() })}
      onTap={() => void openBooklist(collectionId)}
      data-key={`shelf-booklist-${collectionId}`}
    />
  )
  return (
    <>
      <ListRefresh list={booklists.shown.value} text={text} />
      <div class={`${styles.section} ${styles.column}`}>
        <ShelfFilterBar
          filters={shelfBooklistFilters}
          chosen={booklists.filter.value}
          label={(filter) => text.booklistFilter(filter === 'own' ? 'curated' : 'subscribed')}
          onChosen={(filter) => {
            booklists.filter.value = filter
          }}
          trailing={
            isOwn && (
              <VarnelButton
                label={text.newCollection.entryTitle}
                variant="plain"
                size="small"
                leadingIcon="plus"
                onPressed={() => void navigator.push('/shelf/collection-manage')}
                data-key="shelf-new-collection"
              />
            )
          }
        />
        {!isOwn && (
          <ReminderCard
            reminders={reminders.ofBooklists.value}
            onOpen={controller.openReminder}
            onClear={() => void reminders.clear(reminders.ofBooklists.peek())}
          />
        )}
        <ListBody
          key={booklists.filter.value}
          list={booklists.shown.value}
          row={row}
          sample={sample}
          gap={20}
          rowsAtFirst={6}
          pulledAbove
          text={text}
          empty={
            isOwn
              ? { drawing: 'shelf', title: text.curatedBooklistsEmpty }
              : { drawing: 'shelf', title: text.subscribedBooklistsEmpty, action: findSome }
          }
        />
      </div>
    </>
  )
}
