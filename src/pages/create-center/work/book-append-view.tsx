import { InlineError } from '../../../common/authoring/inline-error'
import { VarnelCreatorWorkDetailPageText } from '../../../text/groups/create-center/creator-work-detail-text'
import { VarnelPublishFlowPageText } from '../../../text/groups/publish-flow/publish-flow-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelSettingGroup } from '../../../ui/layout/varnel-setting-group'
import { VarnelSwitchRow } from '../../../ui/layout/varnel-switch-row'
import { mostChaptersAtOnce, type WorkBookAppend } from './work-book-append'
import styles from './work-page.module.css'

interface ViewProps {
  readonly books: WorkBookAppend
}

/** Chapters from a book file: chosen, or still pending. */
export function BookAppendView({ books }: ViewProps) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const { formBook } = useText(VarnelPublishFlowPageText)
  const pending = books.pendingCount.value
  const isExpired = books.isExpired.value
  const isPicking = books.isPicking.value
  const isSending = books.isSending.value
  const book = books.canAppend.value && books.book.value
  const isWaiting = books.isInReview.value && pending > 0
  const canResume = !book && (books.canResume.value || (isSending && pending > 0))
  const hasAnything =
    isExpired || isWaiting || books.canPick.value || isPicking || book || canResume || books.error.value
  if (!hasAnything) return null
  return (
    <div class={styles.section} data-key="creator-work-book">
      {isExpired && !book && <p class={styles.quiet}>{text.bookAppendExpired}</p>}
      {isWaiting && !isExpired && <p class={styles.quiet}>{text.bookAppendAwaitReview({ count: pending })}</p>}
      {(books.canPick.value || isPicking) && (
        <VarnelButton
          label={isExpired ? text.bookReimport : formBook}
          variant="bordered"
          size="large"
          loading={isPicking}
          onPressed={() => void books.pick()}
          data-key="creator-work-book-pick"
        />
      )}
      {book && <BookChapters books={books} />}
      {canResume && (
        <VarnelButton
          label={text.resumeBookAppend({ count: pending })}
          size="large"
          loading={isSending}
          onPressed={() => void books.resume()}
          data-key="creator-work-book-resume"
        />
      )}
      <InlineError error={books.error.value} data-key="creator-work-book-error" />
    </div>
  )
}

function BookChapters({ books }: ViewProps) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const { bookTooManyChapters } = useText(VarnelPublishFlowPageText)
  const isSending = books.isSending.value
  const chosen = books.chosen.value
  return (
    <>
      <p class={styles.quiet}>{text.bookReimportSelect}</p>
      <div class={styles.bookChapters}>
        <VarnelSettingGroup>
          {books.book.value?.chapters.map(({ chapterDraftId: id, title }, index) => (
            <VarnelSwitchRow
              key={id}
              title={title.trim() || text.untitledHeading({ no: String(index + 1) })}
              value={chosen.has(id)}
              onChanged={isSending ? undefined : (isChosen) => books.choose(id, isChosen)}
              data-key={`creator-work-book-chapter-${id}`}
            />
          ))}
        </VarnelSettingGroup>
      </div>
      {chosen.size > mostChaptersAtOnce && (
        <p class={styles.warning} role="alert">
          {bookTooManyChapters({ max: mostChaptersAtOnce })}
        </p>
      )}
      <VarnelButton
        label={text.bookImportAppend}
        size="large"
        loading={isSending}
        onPressed={books.canSend.value || isSending ? () => void books.send() : undefined}
        data-key="creator-work-book-append"
      />
    </>
  )
}
