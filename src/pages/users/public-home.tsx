import { displayBody, ReaderWorkReview } from '../../api/comments/comment'
import { SafetyTargetType } from '../../api/safety/safety-target'
import type { ReaderUserReview } from '../../api/users/reader-user-api'
import { ReaderWorkCardResponse } from '../../api/works/reader-work'
import { openBookRate } from '../../common/comments/book-rate-sheet'
import { confirmDeleteComment } from '../../common/comments/comment-parts'
import { VarnelCommentItem } from '../../common/comments/varnel-comment-item'
import { EssayListCard, sampleEssay } from '../../common/essays/essay-list'
import { ListBody } from '../../common/lists/list-body'
import { directMessageSession } from '../../common/messages/direct-message-session'
import { openDirectMessageChat } from '../../common/messages/open-direct-messages'
import { openSafetyCallback } from '../../common/safety/open-safety'
import { BookDetailPresenter } from '../../common/works/book-detail-presenter'
import { find } from '../../core/registry'
import { SafetyText } from '../../text/groups/account/safety-text'
import { VarnelEssaysPageText } from '../../text/groups/essays/essays-text'
import { DirectMessageText } from '../../text/groups/messages/direct-message-text'
import { VarnelUserHomePageText } from '../../text/groups/users/user-home-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { VarnelWoodShelfGrid } from '../../ui/shelf/varnel-wood-shelf-grid'
import { BooklistCards } from './booklist-cards'
import { HomeFrame } from './home-frame'
import type { HomeTab } from './home-tabs'
import styles from './public-home.module.css'
import type { PublicHomeController } from './public-home-controller'

interface Props {
  readonly controller: PublicHomeController
}

export function PublicHome({ controller }: Props) {
  const text = useText(VarnelUserHomePageText)
  const { report } = useText(SafetyText)
  const profile = controller.profile.value
  const isSomebodyElse = profile !== null && !profile.isSelf
  const onReport = openSafetyCallback(SafetyTargetType.user, controller.userId)
  return (
    <HomeFrame
      title={text.title}
      barAction={
        isSomebodyElse &&
        onReport && <VarnelButton label={report} variant="plainQuiet" size="small" onPressed={onReport} />
      }
      resident={profile}
      failure={controller.failure.value}
      onRetry={() => void controller.load()}
      onRefresh={controller.refresh}
      action={profile?.isSelf ? null : <Actions controller={controller} />}
      stats={controller.stats.value}
      tabs={controller.tabs}
      section={(tab) => <Section controller={controller} tab={tab} />}
    />
  )
}

function Actions({ controller }: Props) {
  const text = useText(DirectMessageText)
  const { isAvailable } = find(directMessageSession)
  const name = controller.profile.value?.displayName ?? ''
  return (
    <div class={styles.actions}>
      <FollowButton controller={controller} />
      {isAvailable.value && (
        <VarnelButton
          label={text.entry}
          semanticLabel={text.entrySemanticLabel({ name })}
          variant="bordered"
          onPressed={() => void openDirectMessageChat(controller.userId)}
          data-key="user-home-direct-message"
        />
      )}
    </div>
  )
}

function FollowButton({ controller }: Props) {
  const text = useText(VarnelUserHomePageText)
  const profile = controller.profile.value
  const name = profile?.displayName ?? ''
  const { isFollowing } = controller
  return (
    <VarnelButton
      label={isFollowing ? text.followed : text.follow}
      semanticLabel={isFollowing ? text.unfollowSemanticLabel({ name }) : text.followSemanticLabel({ name })}
      variant={!profile ? 'neutral' : isFollowing ? 'bordered' : 'filled'}
      onPressed={controller.toggleFollow}
      aria-pressed={isFollowing}
      data-key="user-home-follow"
    />
  )
}

function Section({ controller, tab }: Props & { readonly tab: HomeTab }) {
  const text = useText(VarnelUserHomePageText)
  const essays = useText(VarnelEssaysPageText)
  if (tab === 'works') return <Works controller={controller} />
  if (tab === 'booklists') return <BooklistCards list={controller.booklists} emptyText={text.booklistsEmpty} />
  if (tab === 'essays') {
    return (
      <ListBody
        list={controller.essays}
        gap={12}
        sample={sampleEssay}
        text={{ ...text, loadMoreFailed: essays.loadMoreFailed }}
        empty={{ drawing: 'letter', title: text.essaysEmpty }}
        row={(essay) => <EssayListCard key={essay.essayId} essay={essay} showsAuthor={false} />}
        compact
      />
    )
  }
  return (
    <ListBody
      list={controller.reviews}
      sample={sampleReview}
      text={text}
      empty={{ drawing: 'letter', title: text.reviewsEmpty }}
      row={(review) => <Review key={review.review.reviewId} controller={controller} of={review} />}
      compact
    />
  )
}

const sampleWork = ReaderWorkCardResponse({ title: 'xxxxxx' })

function Works({ controller: { works } }: Props) {
  const text = useText(VarnelUserHomePageText)
  const shelf = (shown: readonly ReaderWorkCardResponse[]) => (
    <VarnelWoodShelfGrid
      keyPrefix="user-home-work-"
      books={shown.map(({ workId: id, title, coverUrl, sourceLocale }) => {
        const language = VarnelSupportedLanguage.fromLocale(sourceLocale)
        const languageName = language ? VarnelSupportedLanguage.label(language) : ''
        return { id, title, coverUrl, semanticLabel: text.workSemanticLabel({ title, language: languageName }) }
      })}
      onTap={(workId, book) => void BookDetailPresenter.openPage(workId, book)}
    />
  )
  if (works.items.value.length > 0) return shelf(works.items.value)
  return (
    <ListBody
      list={works}
      gap={32}
      sample={sampleWork}
      text={text}
      empty={{ drawing: 'shelf', title: text.worksEmpty }}
      row={(work) => shelf([work, work, work])}
      compact
    />
  )
}

const sampleReview: ReaderUserReview = {
  workId: 'x',
  workTitle: 'xxxxxxxxx',
  review: ReaderWorkReview({ body: 'xxxx xxxxx xxxxxxxx xxx xxxx' }),
}

/** What somebody says of a work. On their own page they change it here. */
function Review({ controller, of }: Props & { readonly of: ReaderUserReview }) {
  const text = useText(VarnelUserHomePageText)
  const { review, workId, workTitle } = of
  const { reviewId, userId: authorId } = review
  const { profile, originals } = controller
  const { displayName = '', avatarUrl = null, isSelf = false } = profile.value ?? {}
  const showingSource = originals.has(reviewId)
  const mayChange = isSelf && !controller.isDeletePending(reviewId)
  const edit = async () => {
    const body = review.sourceBody ?? review.body
    await openBookRate(workId, { stars: review.rating, review: { id: reviewId, body, standing: 'published' } })
    await controller.reviews.refresh()
  }
  const remove = async () => {
    if (await confirmDeleteComment()) await controller.deleteReview(of)
  }
  return (
    <div class={styles.review}>
      {workId && workTitle && (
        <VarnelPressable
          class={styles.work}
          onTap={() => void BookDetailPresenter.openPage(workId, { title: workTitle })}
        >
          {text.reviewOfWork({ title: workTitle })}
        </VarnelPressable>
      )}
      <VarnelCommentItem
        authorName={displayName}
        avatarUrl={avatarUrl}
        body={displayBody(review, showingSource)}
        sourceLocale={review.sourceLocale}
        createdAt={review.createdAt}
        edited={review.editedAt !== null}
        rating={review.rating}
        showingSource={review.hasSourceToggle ? showingSource : undefined}
        onToggleSource={() => originals.toggle(reviewId)}
        onReport={isSelf ? undefined : openSafetyCallback('work_comment', reviewId, { authorId })}
        onEdit={mayChange && workId && workTitle ? () => void edit() : undefined}
        onDelete={mayChange ? () => void remove() : undefined}
        data-key={`user-home-review-${reviewId}`}
      />
    </div>
  )
}
