import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelFormat } from '../../text/format'
import { VarnelShelfPageText } from '../../text/groups/shelf/shelf-text'
import { useText } from '../../text/use-text'
import { VarnelAppBar } from '../../ui/bars/varnel-app-bar'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { SwipedPanes } from '../../ui/tabs/swiped-panes'
import { VarnelTabs } from '../../ui/tabs/varnel-tabs'
import { BooklistsSection } from './booklists/booklists-section'
import { BooksSection } from './books/books-section'
import { ManageBar } from './books/manage-bar'
import { FeedSection } from './feed/feed-section'
import { openImportMenu } from './import-menu'
import { ShelfController, shelfSections } from './shelf-controller'
import styles from './shelf-page.module.css'

type Props = PageProps<ShelfController>

function ShelfPage({ controller }: Props) {
  const index = shelfSections.indexOf(controller.section.value)
  const select = (place: number) => controller.select(shelfSections[place]!)
  return (
    <div class={styles.page}>
      <VarnelAppBar
        showBack={false}
        titleWidget={<Titles controller={controller} index={index} onChanged={select} />}
        actions={controller.section.value === 'shelf' && <BookActions controller={controller} />}
      />
      <SwipedPanes index={index} onChanged={select}>
        <BooksSection controller={controller} />
        <BooklistsSection controller={controller} />
        <FeedSection controller={controller} />
      </SwipedPanes>
      {controller.manager.isOn.value && <ManageBar manager={controller.manager} />}
    </div>
  )
}

interface TitlesProps extends Props {
  readonly index: number
  readonly onChanged: (index: number) => void
}

function Titles({ controller: { books, booklists }, ...tabs }: TitlesProps) {
  const text = useText(VarnelShelfPageText)
  const counts = { shelf: books.count.value, booklists: booklists.count.value, discussion: null }
  const items = shelfSections.map((section) => {
    const count = counts[section]
    return { label: text.tab(section), trailing: count === null ? undefined : VarnelFormat.count(count) }
  })
  return <VarnelTabs {...tabs} look="title" items={items} />
}

function BookActions({ controller }: Props) {
  const text = useText(VarnelShelfPageText)
  const { books, manager } = controller
  const isOn = manager.isOn.value
  return (
    <div class={styles.actions}>
      {!isOn && books.canImport.value && (
        <VarnelButton
          leadingIcon="plus"
          semanticLabel={text.importAction}
          variant="plain"
          size="small"
          onPressed={() => void openImportMenu(controller)}
          data-key="personal-library-import"
        />
      )}
      {(isOn || manager.canStart.value) && (
        <VarnelButton
          label={isOn ? text.doneAction : text.manageAction}
          variant="plain"
          size="small"
          onPressed={isOn ? manager.leave : manager.start}
          data-key="shelf-manage-toggle"
        />
      )}
    </div>
  )
}

export default pageModule({ page: ShelfPage, controller: () => new ShelfController() })
