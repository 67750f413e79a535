import { CommentList } from '../../common/comments/comment-list'
import { CommentReplyView } from '../../common/comments/comment-reply-view'
import type { BookDetailArguments } from '../../common/route-arguments/works-routes'
import { type PageProps, pageModule } from '../../navigation/route'
import { keyboardInset } from '../../platform/screen'
import { VarnelFormat } from '../../text/format'
import { VarnelBookDetailPageText } from '../../text/groups/book-detail/book-detail-text'
import { VarnelBookReviewsPageText } from '../../text/groups/book-detail/book-reviews-text'
import { VarnelHomeBookDetailText } from '../../text/groups/home/home-book-detail-text'
import { useText } from '../../text/use-text'
import { VarnelAppBar } from '../../ui/bars/varnel-app-bar'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelSelect } from '../../ui/select/varnel-select'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { BookReviewsController, bookReviewsSorts } from './book-reviews-controller'
import styles from './book-reviews-page.module.css'
import { RatingSummary } from './rating-summary'

type Props = PageProps<BookReviewsController>

function BookReviewsPage({ controller }: Props) {
  const text = useText(VarnelBookDetailPageText)
  const { session, writing, title } = controller
  const replies = session.replies.value
  const review = replies && session.byId(replies.id)
  return (
    <div class={styles.page} style={{ '--keyboard': `${keyboardInset.value}px` }}>
      <VarnelAppBar title={VarnelFormat.bareTitle(title.value)} backLabel={text.back} />
      <main class={styles.main}>
        {/* Stays below the replies as the reader left it. */}
        <div class={styles.layer} inert={replies !== null}>
          <Reviews controller={controller} />
        </div>
        {replies && (
          <div class={`${styles.layer} ${styles.replies}`}>
            <CommentReplyView
              key={replies.id}
              session={replies}
              onBack={session.closeReplies}
              onEditFirst={review ? () => writing.onEdit(review) : undefined}
            />
          </div>
        )}
      </main>
    </div>
  )
}

function Reviews({ controller }: Props) {
  const text = useText(VarnelBookReviewsPageText)
  const { loadFailed, retry } = useText(VarnelHomeBookDetailText)
  const { session, writing, work, details, loadWork } = controller
  const retryWork = { label: retry, onPress: () => void loadWork(), 'data-key': 'reviews-work-retry' }
  return (
    <>
      <div class={styles.scroller}>
        <div class={styles.column}>
          {work.value && <RatingSummary rating={work.value.rating} />}
          {!work.value && details.failure.value && !details.busy.value && (
            <VarnelPageState title={loadFailed} action={retryWork} compact />
          )}
          <FilterBar controller={controller} />
          <CommentList
            session={session}
            comments={controller.reviews.value}
            text={{ loadFailed, retry, empty: text.empty }}
            rowOf={(review) => ({
              pendingReplyCount: session.pendingRepliesTo(review.reviewId),
              onReply: () => void session.openReplies(review, true),
              onOpenReplies: () => void session.openReplies(review),
              onEdit: () => writing.onEdit(review),
            })}
            onEditSubmission={writing.onEditSubmission}
            tellsFailures
            focusedId={controller.justWrittenId.value}
          />
        </div>
      </div>
      <div class={styles.bottom}>
        <VarnelButton label={text.writeReview} size="large" onPressed={writing.onWrite} data-key="write-review" />
      </div>
    </>
  )
}

/** Stays in sight while the reviews go by. */
function FilterBar({ controller }: Props) {
  const text = useText(VarnelBookReviewsPageText)
  const { sort, stars } = controller
  const sortLabels = { mostHelpful: text.sortMostHelpful, latest: text.sortLatest }
  return (
    <div class={styles.filters}>
      <VarnelSelect
        look="field"
        items={bookReviewsSorts}
        value={sort.value}
        itemLabel={(item) => sortLabels[item]}
        onChanged={controller.selectSort}
        data-key="reviews-sort"
      />
      <VarnelSelect
        look="field"
        items={[0, 5, 4, 3, 2, 1]}
        value={stars.value ?? 0}
        itemLabel={(star) => (star === 0 ? text.starFilterAll : text.starFilterByStar({ star }))}
        onChanged={(star) => {
          stars.value = star || null
        }}
        data-key="reviews-stars"
      />
    </div>
  )
}

export default pageModule({
  page: BookReviewsPage,
  controller: (args: BookDetailArguments) => new BookReviewsController(args),
})
