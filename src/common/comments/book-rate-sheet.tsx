import type { ReadonlySignal } from '@preact/signals'
import type { ReaderCommentSubmission, ReaderWorkReview } from '../../api/comments/comment'
import { VarnelBookRatePageText } from '../../text/groups/book-detail/book-rate-text'
import { useText } from '../../text/use-text'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetFooter } from '../../ui/sheets/varnel-sheet-footer'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { requireAccount } from '../guest/guest-gate'
import { BookRateController, type KnownRating, maxReviewLength } from './book-rate-controller'
import styles from './book-rate-sheet.module.css'
import { tellHeldBack } from './comment-edit-sheet'
import type { ReviewsInSheet } from './reader-paragraph-comment-sheet'
import type { ReaderWorkReviewSession } from './reader-work-review-session'
import type { ReviewSource } from './review-source'
import { BookStarRow } from './star-row'

interface RateOptions {
  /** Of a book of the reader's own. */
  readonly reviews?: ReviewSource
  readonly closeWhen?: ReadonlySignal<boolean>
}

/** Lets the reader rate a work and say why. Returns whether all of it was sent; a guest is invited to sign in instead. */
export async function openBookRate(workId: string, known?: KnownRating, options: RateOptions = {}): Promise<boolean> {
  if (!requireAccount('comment')) return false
  const controller = new BookRateController(workId, known, options.reviews)
  const isSent = await VarnelSheet.show<true>(({ close }) => <BookRateSheet controller={controller} close={close} />, {
    controller,
    locked: controller.sending.isBusy,
    closeWhen: options.closeWhen,
    height: 412,
    padding: '40px 20px 20px',
  })
  return isSent === true
}

/**
 * What readers do with their own reviews in a list: all of it happens in the rating sheet. After that the list is read
 * again, and whatever else tells of ratings.
 */
export function reviewWriting(
  session: ReaderWorkReviewSession,
  onDone = (_isSent: boolean) => {},
  closeWhen?: ReadonlySignal<boolean>,
): ReviewsInSheet {
  const open = async (known?: KnownRating) => {
    const isSent = await openBookRate(session.workId, known, { reviews: session.reviews, closeWhen })
    // Stars may have arrived even where the reader gave up.
    await Promise.all([session.comments.refresh(), session.submissions.refresh()])
    onDone(isSent)
  }
  const ownStars = () => session.myRating.peek() ?? 0
  return {
    session,
    onWrite: () => void open(),
    onEdit: ({ reviewId: id, rating, sourceBody, body }: ReaderWorkReview) =>
      void open({ stars: rating || ownStars(), review: { id, body: sourceBody ?? body, standing: 'published' } }),
    onEditSubmission: ({ id, body, isEdit }: ReaderCommentSubmission) =>
      void open({ stars: ownStars(), review: { id, body, standing: isEdit ? 'changed' : 'new' } }),
  }
}

interface BookRateSheetProps {
  readonly controller: BookRateController
  readonly close: (isSent?: true) => void
}

function BookRateSheet({ controller, close }: BookRateSheetProps) {
  const text = useText(VarnelBookRatePageText)
  const isNew = !controller.review.value
  const length = controller.length.value
  const publish = async () => {
    const state = await controller.publish()
    if (!state) return
    close(true)
    if (state !== 'none') tellHeldBack(state)
  }
  return (
    <div class={styles.sheet}>
      <VarnelSheetHeader title={isNew ? text.title : text.editTitle} />
      <div class={styles.stars}>
        <BookStarRow rating={controller.stars.value} onChanged={controller.pickStars} />
      </div>
      <div class={styles.field}>
        <VarnelInput
          text={controller.text}
          hint={text.reviewHint}
          height={132}
          maxInputLength={maxReviewLength}
          onChanged={controller.onWritten}
          data-key="book-rate-review"
        />
      </div>
      <p class={length > maxReviewLength ? `${styles.counter} ${styles.error}` : styles.counter}>
        {text.counter({ current: length })}
      </p>
      <VarnelSheetFooter
        error={controller.sending.words}
        isBusy={controller.sending.isBusy.value}
        other={{ label: text.cancel, onPress: () => close() }}
        main={{
          label: isNew ? text.publish : text.save,
          onPress: controller.canPublish.value ? () => void publish() : undefined,
          'data-key': 'book-rate-publish',
        }}
      />
    </div>
  )
}
