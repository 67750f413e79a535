/*
 * Sums up what the circle thinks of a book and offers two ways on. A tap on the words opens the
 * reader with its comments in the book_review mode, and the button opens the rating sheet through
 * rate. The card keeps no state: it reads the controller's reviews signal, so a newly stored
 * answer shows at once.
 */
import { VarnelFormat } from '../../text/format'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import styles from './circle-card.module.css'
import type { PersonalLibraryBookController } from './personal-library-book-controller'

/** What those who read a book together think of it. */
export function CircleCard({ controller }: { readonly controller: PersonalLibraryBookController }) {
  const text = useText(PersonalLibraryText)
  // Before the first answer reviews is null, and these defaults make the card look like that of a
  // book nobody has rated.
  const { ratingCount = 0, averageRating = 0, myReview = null } = controller.reviews.value ?? {}
  const summary =
    ratingCount > 0
      ? text.circleRatingSummary({ count: ratingCount, score: VarnelFormat.decimal(averageRating) })
      : text.circleRatingEmpty
  return (
    <section class={styles.card}>
      <VarnelPressable
        class={styles.words}
        onTap={() => void controller.read({ openCommentsMode: 'book_review' })}
        data-key="personal-library-circle"
      >
        <span class={styles.title}>{text.circleRatingTitle}</span>
        <span>{summary}</span>
        <span class={styles.note}>{text.circleNoticeHint}</span>
      </VarnelPressable>
      <VarnelButton
        label={myReview ? text.editReview : text.writeReview}
        variant="bordered"
        size="small"
        onPressed={() => void controller.rate()}
        data-key="personal-library-rate-button"
      />
    </section>
  )
}
