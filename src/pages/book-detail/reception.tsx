import { displayBody, type ReaderWorkReview } from '../../api/comments/comment'
import type { ReaderWorkDetailResponse } from '../../api/works/reader-work'
import { VarnelCommentItem } from '../../common/comments/varnel-comment-item'
import { openSafetyCallback } from '../../common/safety/open-safety'
import { openSpeakerHomeCallback } from '../../common/users/open-user-home'
import type { PageProps } from '../../navigation/route'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { VarnelHomeBookDetailText } from '../../text/groups/home/home-book-detail-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import type { BookDetailController } from './book-detail-controller'
import { RatingSummary } from './rating-summary'
import styles from './reception.module.css'
import { Section } from './section'

type Props = PageProps<BookDetailController>

/** How readers rate the work, and what the first of them say. */
export function Reception({ controller, work }: Props & { readonly work: ReaderWorkDetailResponse }) {
  const text = useText(VarnelHomeBookDetailText)
  return (
    <Section title={text.ratingTitle} data-key="book-detail-rating">
      <div class={styles.card}>
        <RatingSummary rating={work.rating} />
        <div class={styles.footer}>
          <span class={styles.count}>{text.reviewCount(work.reviewTotalCount)}</span>
          <VarnelButton
            label={text.writeReview}
            variant="plain"
            size="small"
            onPressed={controller.openReviews}
            data-key="book-detail-write-review"
          />
        </div>
      </div>
      <FirstReviews controller={controller} />
    </Section>
  )
}

const echoOf = ({ replyCount, likeCount }: ReaderWorkReview, text: VarnelHomeBookDetailText): string =>
  [replyCount > 0 && text.reviewReply({ count: replyCount }), likeCount > 0 && text.reviewHelpful({ count: likeCount })]
    .filter(Boolean)
    .join(' · ')

function FirstReviews({ controller }: Props) {
  const text = useText(VarnelHomeBookDetailText)
  const { displayName } = useText(VarnelCommentItemText)
  const { originals, reviewLoads } = controller
  const reviews = controller.reviews.value ?? []
  return (
    <>
      {reviews.map((review) => (
        <VarnelCommentItem
          key={review.reviewId}
          authorName={displayName(review.userDisplayName)}
          avatarUrl={review.userAvatarUrl}
          onAuthorTap={openSpeakerHomeCallback(review.userId)}
          body={displayBody(review, originals.has(review.reviewId))}
          sourceLocale={review.sourceLocale}
          createdAt={review.createdAt}
          edited={review.editedAt !== null}
          rating={review.rating}
          echo={echoOf(review, text)}
          showingSource={review.hasSourceToggle ? originals.has(review.reviewId) : undefined}
          onToggleSource={() => originals.toggle(review.reviewId)}
          onReport={openSafetyCallback('work_comment', review.reviewId, { authorId: review.userId })}
        />
      ))}
      {reviewLoads.failure.value && !reviewLoads.busy.value && (
        <VarnelPageState
          title={text.loadFailed}
          action={{ label: text.retry, onPress: () => void controller.loadReviews(), 'data-key': 'reviews-retry' }}
          compact
        />
      )}
      {reviews.length > 0 && (
        <div class={styles.all}>
          <VarnelButton
            label={text.viewAllReviews}
            variant="plain"
            size="small"
            trailingIcon="chevronRight"
            onPressed={controller.openReviews}
            data-key="book-detail-all-reviews"
          />
        </div>
      )}
    </>
  )
}
