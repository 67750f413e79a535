/*
 * Draws the page of one book from its controller's signals. The frame with title and edit button
 * is there in all states, while Body chooses what goes inside: a notice that the book is lost, a
 * failure with a retry, a placeholder, or the book itself. The components keep no state of their
 * own; taps go to the controller or open a sheet. Sharing, the circle's card and deleting appear
 * only if the controller's signals allow them.
 */
import { openBookSharing } from '../../common/own-books/share-sheet'
import type { PersonalLibraryBookArgs } from '../../common/route-arguments/own-books-routes'
import { type PageProps, pageModule } from '../../navigation/route'
import { backendMessageOr } from '../../net/backend-api-error'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { PullToRefresh } from '../../ui/lists/pull-to-refresh'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { editBook } from './book-edit-sheet'
import { BookHeader, BookHeaderGhost } from './book-header'
import { CircleCard } from './circle-card'
import { PersonalLibraryBookController } from './personal-library-book-controller'
import { UnitList } from './unit-list'

type Props = PageProps<PersonalLibraryBookController>

function PersonalLibraryBookPage({ controller }: Props) {
  const text = useText(PersonalLibraryText)
  const detail = controller.detail.value
  // The test for null is more than caution: through canEdit TypeScript knows that detail is there
  // when it is handed to editBook.
  const canEdit = detail !== null && controller.isOwner.value
  return (
    <VarnelPage
      title={text.detailTitle}
      backLabel={text.back}
      gap={16}
      actions={
        canEdit && (
          <VarnelButton
            leadingIcon="edit"
            semanticLabel={text.edit}
            variant="plain"
            size="small"
            onPressed={() => void editBook(controller, detail)}
            data-key="personal-library-edit"
          />
        )
      }
    >
      <Body controller={controller} />
    </VarnelPage>
  )
}

function Body({ controller }: Props) {
  const text = useText(PersonalLibraryText)
  const detail = controller.detail.value
  // This has to come first. A lost book has a null detail as well, so an earlier failure would
  // otherwise offer a retry, and load ends before its request once the book is lost.
  if (controller.isLost.value) {
    const leave = { label: text.ok, onPress: controller.leave, 'data-key': 'personal-library-lost-ok' }
    return <VarnelPageState drawing="moon" title={text.lostAccess} action={leave} />
  }
  const { value: failure } = controller.failure
  // A failure fills the page only while there is nothing else to show. If a later load fails, the
  // book stays where it is and refresh tells the reader by a toast.
  if (!detail && failure) {
    const retry = { label: text.retry, onPress: () => void controller.load() }
    return <VarnelPageState drawing="letter" title={backendMessageOr(failure, text.loadFailed)} action={retry} />
  }
  // Neither a detail nor a failure means that the first load hasn't ended yet.
  if (!detail) return <BookHeaderGhost />
  return (
    <>
      <div>
        <PullToRefresh onRefresh={controller.refresh} />
        <BookHeader book={detail.book} cover={controller.cover.value} />
      </div>
      <VarnelButton
        label={detail.book.readingState?.unitId ? text.continueReading : text.startReading}
        size="large"
        onPressed={() => void controller.read()}
        data-key="personal-library-read"
      />
      {controller.canShare.value && (
        <VarnelButton
          label={text.shareEntry}
          variant="bordered"
          size="large"
          onPressed={() => void openBookSharing(controller.bookId, detail.book.title)}
          data-key="personal-library-share"
        />
      )}
      {controller.canTalk.value && <CircleCard controller={controller} />}
      <UnitList controller={controller} />
      {controller.isOwner.value && (
        <VarnelButton
          label={text.delete}
          variant="plainDanger"
          loading={controller.isDeleting.value}
          onPressed={() => void controller.delete()}
          data-key="personal-library-delete"
        />
      )}
    </>
  )
}

export default pageModule({
  page: PersonalLibraryBookPage,
  // The book id comes with the route, so unlike the import page this one can't open without
  // arguments.
  controller: (args: PersonalLibraryBookArgs) => new PersonalLibraryBookController(args),
})
