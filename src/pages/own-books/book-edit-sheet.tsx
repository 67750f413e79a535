/*
 * Lets a book's title, author and source language be edited in a sheet. editBook makes one
 * controller for each opening; its signals start from the book, the sheet's fields write to them,
 * and save sends them trimmed. The sheet closes itself after a save only when that succeeded, so a
 * refused one leaves the entries in place. Some refusals also reload the page behind it.
 */
import { signal } from '@preact/signals'
import type { PersonalLibraryBook, PersonalLibraryBookDetail } from '../../api/own-books/library-book'
import { languageLabel } from '../../common/own-books/language-label'
import { personalLibrarySession } from '../../common/own-books/personal-library-session'
import { Sending } from '../../common/sending/sending'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { BackendApiError } from '../../net/backend-api-error'
import { ContentTextLimits } from '../../text/content-text-limits'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { textNow, useText } from '../../text/use-text'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetFooter } from '../../ui/sheets/varnel-sheet-footer'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import styles from './book-edit-sheet.module.css'
import type { PersonalLibraryBookController } from './personal-library-book-controller'

/**
 * Each limit is used twice, by its input and by the check that enables saving, and the two must
 * agree.
 */
const longestTitle = 500
const longestAuthor = 300

/** Something about the book is different from what the page shows. */
const outdated = [
  'personal_library_owner_only',
  'personal_translation_not_current',
  'personal_translation_not_found',
  'personal_translation_same_language',
]

/**
 * Holds the edits apart from the book, which stays untouched as the measure for hasChanges.
 */
class BookEditController extends PageController {
  private readonly library = find(personalLibrarySession)
  readonly title
  readonly author
  readonly locale
  readonly sending

  constructor(
    private readonly page: PersonalLibraryBookController,
    private readonly book: PersonalLibraryBook,
  ) {
    super()
    this.title = signal(book.title)
    this.author = signal(book.authorName)
    this.locale = signal(book.sourceLocale)
    this.sending = new Sending('PersonalLibraryBookController', {
      send: (fields: ReturnType<typeof this.fields>) => this.library.updateBook(book.bookId, fields),
      // The words are looked up when sending fails, not when the sheet opens.
      failed: () => textNow(PersonalLibraryText).actionFailed,
    })
  }

  /**
   * Compares what would be sent, so a space typed after the title is no change, while an emptied
   * author is one.
   */
  override hasChanges(): boolean {
    const { title, authorName, sourceLocale } = this.fields()
    return title !== this.book.title || authorName !== this.book.authorName || sourceLocale !== this.book.sourceLocale
  }

  /** True when the server has taken it. */
  save = async (): Promise<boolean> => {
    const sent = await this.sending.run(this.fields())
    // These codes mean that the page shows an old state, so it is loaded again. That isn't
    // awaited: save returns false at once. Other failures leave the page as it is.
    if (sent?.end === 'refused' && sent.failure instanceof BackendApiError && outdated.includes(sent.failure.code)) {
      void this.page.load()
    }
    // Also false when run gives no result at all.
    return sent?.end === 'done'
  }

  /**
   * Both hasChanges and save read the edits here, so they can't disagree about trimming. Peeking
   * keeps a caller from subscribing to the signals.
   */
  private fields = () => ({
    title: this.title.peek().trim(),
    authorName: this.author.peek().trim(),
    sourceLocale: this.locale.peek(),
  })
}

/** Lets the owner of a book say how it is called, who wrote it, and in which language. */
export async function editBook(page: PersonalLibraryBookController, detail: PersonalLibraryBookDetail): Promise<void> {
  // Starts from the book as it is in the detail now; a later reload of the page doesn't alter the
  // fields.
  const controller = new BookEditController(page, detail.book)
  // The translations were made from that language.
  const isLocked = detail.translations.length > 0 || detail.readableTranslations.length > 0
  // The sheet closes when the page is lost and is locked while a save is under way. The promise
  // settles only once show has ended, whether or not anything was saved.
  await VarnelSheet.show(
    ({ close }) => <BookEditSheet controller={controller} isLocked={isLocked} close={() => close()} />,
    { controller, closeWhen: page.isLost, locked: controller.sending.isBusy, padding: '32px 20px 20px' },
  )
}

interface BookEditSheetProps {
  readonly controller: BookEditController
  readonly isLocked: boolean
  readonly close: () => void
}

function BookEditSheet({ controller, isLocked, close }: BookEditSheetProps) {
  const text = useText(PersonalLibraryText)
  const { title, author, locale, sending } = controller
  // A title of spaces alone counts as missing, since it would be empty after trimming. The footer
  // then asks for a title in place of any words about sending.
  const hasTitle = title.value.trim() !== ''
  const { fits } = ContentTextLimits
  // Lengths are checked as typed, so spaces at the ends count although they aren't sent. An empty
  // author is allowed.
  const canSave = hasTitle && fits(title.value, longestTitle) && fits(author.value, longestAuthor)
  const chooseLanguage = async () => {
    const { all, label, policyLocale, fromLocale } = VarnelSupportedLanguage
    const chosen = await VarnelSheet.options({
      title: text.chooseLanguage,
      options: all.map((language) => ({ label: label(language), value: language })),
      selected: fromLocale(locale.peek()),
    })
    // Closing the options without a choice changes nothing. Nor does picking the language already
    // set: the book keeps its own locale even where policyLocale would give another form of it,
    // and hasChanges stays false.
    if (chosen && chosen !== fromLocale(locale.peek())) locale.value = policyLocale(chosen)
  }
  const save = async () => {
    // On false the sheet stays open, so the reader can correct the entries or try again.
    if (await controller.save()) close()
  }
  return (
    <div class={styles.sheet}>
      <VarnelSheetHeader title={text.editTitle} compact />
      <VarnelInput
        text={title}
        label={text.fieldTitle}
        maxLength={longestTitle}
        data-key="personal-library-edit-title"
      />
      <VarnelInput
        text={author}
        label={text.fieldAuthor}
        hint={text.optional}
        maxLength={longestAuthor}
        data-key="personal-library-edit-author"
      />
      <VarnelSettingRow
        title={text.fieldSourceLanguage}
        subtitle={isLocked ? text.sourceLocked : undefined}
        value={languageLabel(locale.value)}
        enabled={!isLocked}
        onTap={() => void chooseLanguage()}
      />
      <VarnelSheetFooter
        error={hasTitle ? sending.words : text.titleRequired}
        isBusy={sending.isBusy.value}
        other={{ label: text.cancel, onPress: close }}
        main={{
          label: text.save,
          onPress: canSave ? () => void save() : undefined,
          'data-key': 'personal-library-edit-save',
        }}
      />
    </div>
  )
}
