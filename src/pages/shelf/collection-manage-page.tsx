import type { ComponentChildren } from 'preact'
import type { CollectionManageArgs } from '../../common/route-arguments/booklist-routes'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { VarnelCollectionManagePageText } from '../../text/groups/shelf/collection-manage-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelBookCover } from '../../ui/covers/varnel-book-cover'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelInput } from '../../ui/input/varnel-input'
import { LazyList } from '../../ui/lists/lazy-list'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import { CollectionManageController, longestBooklistTitle, type ManagedBook } from './collection-manage-controller'
import styles from './collection-manage-page.module.css'

type Props = PageProps<CollectionManageController>

function CollectionManagePage({ controller }: Props) {
  const text = useText(VarnelCollectionManagePageText)
  const { collectionId, picksFirstBook } = controller
  const title = picksFirstBook ? text.pickerTitle : collectionId ? text.titleEdit : text.titleNew
  return (
    <VarnelPage title={title} backLabel={text.back} gap={20}>
      <Content controller={controller} />
    </VarnelPage>
  )
}

function Content({ controller }: Props) {
  const text = useText(VarnelCollectionManagePageText)
  if (controller.isLoading.value) {
    if (!controller.failure.value) return <Waiting />
    const retry = {
      label: text.retry,
      onPress: () => void controller.load(),
      'data-key': 'collection-manage-edit-error',
    }
    return <VarnelPageState drawing="letter" title={text.editLoadFailed} action={retry} />
  }
  if (controller.picksFirstBook) {
    return <ShelfBooks controller={controller} onPick={(book) => void controller.pickFirst(book)} />
  }
  return <Form controller={controller} />
}

function Form({ controller }: Props) {
  const text = useText(VarnelCollectionManagePageText)
  const { categoryKeys } = useText(VarnelPublishFlowPageText)
  const { collectionId, isSaving } = controller
  const genres = controller.genres.value
  const pick = () =>
    VarnelSheet.show(() => <Picker controller={controller} />, { height: 480, padding: '32px 20px 20px' })
  return (
    <>
      <VarnelInput
        text={controller.title}
        label={text.fieldTitle}
        hint={text.titleHint}
        maxLength={longestBooklistTitle}
        textInputAction="next"
        data-key="collection-manage-title"
      />
      <VarnelInput
        text={controller.description}
        label={text.fieldDescription}
        hint={text.descriptionHint}
        minLines={2}
        maxLines={4}
        data-key="collection-manage-description"
      />
      {genres.length > 0 && (
        <Field label={categoryKeys}>
          <div class={styles.genres}>
            {genres.map(({ key, displayName }) => (
              <VarnelTag
                key={key}
                label={displayName}
                selected={controller.isGenre(key)}
                onTap={() => controller.toggleGenre(key)}
                data-key={`collection-genre-${key}`}
              />
            ))}
          </div>
        </Field>
      )}
      <Field label={text.fieldBooks}>
        <Books controller={controller} />
        <VarnelButton
          label={text.pickBooks}
          variant="bordered"
          leadingIcon="plus"
          onPressed={() => void pick()}
          data-key="collection-manage-pick"
        />
      </Field>
      <div class={styles.foot}>
        <VarnelButton
          label={collectionId ? (isSaving.value ? text.saving : text.save) : text.create}
          size="large"
          loading={isSaving.value}
          onPressed={controller.canSave.value || isSaving.value ? () => void controller.save() : undefined}
          data-key="collection-manage-save"
        />
      </div>
    </>
  )
}

const Field = ({ label, children }: { readonly label: string; readonly children: ComponentChildren }) => (
  <section class={styles.field}>
    <h2 class={styles.label}>{label}</h2>
    {children}
  </section>
)

/** What is in the booklist, in its order. */
function Books({ controller }: Props) {
  const text = useText(VarnelCollectionManagePageText)
  const books = controller.books.value
  if (books.length === 0) return <p class={styles.none}>{text.booksEmpty}</p>
  const last = books.length - 1
  return (
    <LazyList
      count={books.length}
      rowsAtFirst={8}
      row={(place) => {
        const book = books[place]!
        return (
          <div key={book.workId} class={styles.row}>
            <BookRow
              book={book}
              isChosen={controller.isChosen(book.workId)}
              onTap={() => controller.toggleBook(book)}
            />
            <MoveButton
              label={text.moveUp}
              turns={3}
              onTap={place > 0 ? () => controller.moveBook(place, -1) : undefined}
            />
            <MoveButton
              label={text.moveDown}
              turns={1}
              onTap={place < last ? () => controller.moveBook(place, 1) : undefined}
            />
          </div>
        )
      }}
    />
  )
}

interface MoveButtonProps {
  readonly label: string
  readonly turns: 1 | 3
  readonly onTap?: () => void
}

const MoveButton = ({ label, turns, onTap }: MoveButtonProps) => (
  <VarnelPressable class={styles.move} onTap={onTap} aria-label={label} title={label}>
    <VarnelIcon name="chevronRight" size={18} color="currentColor" quarterTurns={turns} />
  </VarnelPressable>
)

interface BookRowProps {
  readonly book: ManagedBook
  readonly isChosen: boolean
  readonly onTap: () => void
}

function BookRow({ book: { workId, title, author, coverUrl }, isChosen, onTap }: BookRowProps) {
  const text = useText(VarnelCollectionManagePageText)
  return (
    <VarnelPressable
      class={styles.book}
      pressedScale={0.99}
      onTap={onTap}
      aria-pressed={isChosen}
      aria-label={text.bookSemanticLabel({ title, author })}
      data-key={`collection-manage-book-${workId}`}
    >
      <VarnelBookCover imageUrl={coverUrl} title={title} width={36} />
      <span class={styles.words}>
        <span class={styles.title}>{title}</span>
        <span class={styles.author}>{author}</span>
      </span>
      {isChosen && <VarnelIcon name="check" size={20} color="var(--accent)" />}
    </VarnelPressable>
  )
}

function Picker({ controller }: Props) {
  const text = useText(VarnelCollectionManagePageText)
  return (
    <>
      <VarnelSheetHeader
        title={text.pickerTitle}
        trailing={text.pickerSelected({ count: controller.chosen.value.length })}
        compact
      />
      <div class={styles.picker}>
        <ShelfBooks controller={controller} onPick={controller.toggleBook} />
      </div>
    </>
  )
}

/** The books to choose from, in whatever state the shelf is. */
function ShelfBooks({ controller, onPick }: Props & { readonly onPick: (book: ManagedBook) => void }) {
  const text = useText(VarnelCollectionManagePageText)
  const { shelf } = controller
  const books = shelf.works.value
  if (books.length > 0) {
    return (
      <LazyList
        count={books.length}
        row={(place) => {
          const book = books[place]!
          return (
            <BookRow
              key={book.workId}
              book={book}
              isChosen={controller.isChosen(book.workId)}
              onTap={() => onPick(book)}
            />
          )
        }}
      />
    )
  }
  if (!shelf.hasLoaded.value) return <Waiting />
  if (!shelf.failure.value) return <VarnelPageState drawing="shelf" title={text.shelfEmpty} compact />
  const retry = { label: text.retry, onPress: () => void shelf.refresh(), 'data-key': 'collection-manage-shelf-retry' }
  return <VarnelPageState drawing="letter" title={text.shelfLoadFailed} action={retry} compact />
}

const Waiting = () => (
  <p class={styles.waiting}>
    <VarnelSpinner size={20} />
  </p>
)

export default pageModule({
  page: CollectionManagePage,
  controller: (args: CollectionManageArgs | undefined) => new CollectionManageController(args),
})
