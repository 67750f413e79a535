import { SheetFormBody } from '../../common/sending/sheet-form'
import { VarnelSearchWishText } from '../../text/groups/search/search-text'
import { useText } from '../../text/use-text'
import { VarnelInput } from '../../ui/input/varnel-input'
import { type SheetContentProps, VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { BookWishController, longestName, longestNote } from './book-wish-controller'
import styles from './book-wish-sheet.module.css'

/** Lets the reader ask for a book, beginning with what they looked for. */
export async function openBookWish(query: string): Promise<void> {
  const controller = new BookWishController(query)
  await VarnelSheet.show((props) => <BookWishSheet {...props} controller={controller} />, {
    controller,
    height: 600,
    locked: controller.sending.isBusy,
    padding: '32px 20px 20px',
  })
}

function BookWishSheet({ controller, close }: SheetContentProps<void> & { readonly controller: BookWishController }) {
  const text = useText(VarnelSearchWishText)
  const { title, author, note, sending, canSubmit } = controller
  const isBusy = sending.isBusy.value
  const submit = async () => {
    if (!(await controller.submit())) return
    VarnelToast.show(text.submitted)
    close()
  }
  return (
    <SheetFormBody
      form={{ sender: sending, leave: () => close() }}
      title={text.sheetTitle}
      sendLabel={text.submit}
      onSend={canSubmit.value ? () => void submit() : undefined}
      data-key="book-wish-submit"
    >
      <VarnelInput
        text={title}
        label={text.titleLabel}
        hint={text.titleHint}
        maxLength={longestName}
        enabled={!isBusy}
        data-key="book-wish-title"
      />
      <VarnelInput
        text={author}
        label={text.authorLabel}
        hint={text.authorHint}
        maxLength={longestName}
        showCounter={false}
        enabled={!isBusy}
        data-key="book-wish-author"
      />
      <VarnelInput
        text={note}
        label={text.noteLabel}
        hint={text.noteHint}
        maxLength={longestNote}
        minLines={3}
        maxLines={3}
        enabled={!isBusy}
        data-key="book-wish-note"
      />
      <p class={styles.notice}>{text.notice}</p>
    </SheetFormBody>
  )
}
