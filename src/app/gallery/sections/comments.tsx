/*
 * Shows the parts that comments are made of: single comments, submissions waiting or rejected,
 * posts, input bars and a content card. Most of them get fixed props and callbacks that do
 * nothing. The buttons in the first row are different: they open sheets, one for each live scene
 * and one for editing. Ages are counted back from the present, so the dates shown never grow
 * stale.
 */
import { signal } from '@preact/signals'
import type { ReaderCommentSubmission } from '../../../api/comments/comment'
import { openCommentEditSheet } from '../../../common/comments/comment-edit-sheet'
import { CommentInputBar } from '../../../common/comments/comment-input-bar'
import { CommentSubmissionItem } from '../../../common/comments/comment-submission-item'
import { VarnelCommentItem } from '../../../common/comments/varnel-comment-item'
import { VarnelCommentPost } from '../../../common/comments/varnel-comment-post'
import { VarnelContentCard } from '../../../common/comments/varnel-content-card'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelBookCover } from '../../../ui/covers/varnel-book-cover'
import { liveScenes, openLiveComments } from '../live-comments'
import { facePicture } from '../pictures'
import { useSample } from '../sample'
import { Row, Stack } from '../specimen'

const nothing = () => {}
/**
 * In milliseconds, as dates count.
 */
const hour = 3600_000
/**
 * Takes fractions too: 0.4 is 24 minutes ago, 40 is a day and 16 hours, 3000 is 125 days. Counted
 * anew with each drawing.
 */
const ago = (hours: number) => new Date(Date.now() - hours * hour)
/**
 * One signal for each input bar, so that typing in one leaves the others alone. They are made
 * outside the component, since signals made while drawing would be new and empty each time.
 */
const drafts = ['', '', ''].map((text) => signal(text))

/**
 * State and edit flag together make the id, such as "rejected-true", which keeps the four
 * combinations apart. The reason category depends on the edit flag and not on the state, so a
 * pending edit carries one as well.
 */
const submission = (state: 'pending' | 'rejected', isEdit: boolean, body: string): ReaderCommentSubmission => ({
  id: `${state}-${isEdit}`,
  parentId: null,
  chapterId: null,
  paragraphId: null,
  body,
  sourceLocale: null,
  state,
  reviewReasonCategory: isEdit ? 'policy_violation' : null,
  createdAt: ago(2),
  isEdit,
  editable: true,
  targetType: null,
})

export default function Comments() {
  const { sentence, person, title, label } = useSample()
  // Names go by position, and the input bars below assert that each is there, so the list of
  // drafts must keep at least three entries.
  const [empty, answering, failed] = drafts
  // Two sets of callbacks that can be spread alone or together. A comment that gets both has edit
  // and delete besides reply, report and like; the submissions get just this first set.
  const mine = { onEdit: nothing, onDelete: nothing }
  const others = { onReply: nothing, onReport: nothing, onLike: nothing }
  // The edit button passes a function that answers "pending" at once, so its sheet needs no server
  // for saving. Names and sentences are repeated to force long lines: four times the sentence
  // against a limit of three lines, or a name eight times over in the bar that is answering
  // someone. The three bars stand for an empty one, a busy one with a reply target, and one with
  // an error.
  return (
    <Stack>
      <Row name="with the local server behind it">
        {(Object.keys(liveScenes) as (keyof typeof liveScenes)[]).map((scene) => (
          <VarnelButton
            key={scene}
            label={scene}
            variant="neutral"
            onPressed={() => void openLiveComments(scene)}
            data-key={`live-${scene}`}
          />
        ))}
        <VarnelButton
          label="edit"
          variant="neutral"
          onPressed={() => void openCommentEditSheet(sentence, 90, async () => 'pending')}
          data-key="edit"
        />
      </Row>
      <VarnelCommentItem
        {...others}
        authorName={person}
        avatarUrl={facePicture}
        onAuthorTap={nothing}
        body={sentence.repeat(3)}
        sourceLocale="ja"
        showingSource={false}
        onToggleSource={nothing}
        createdAt={ago(0.4)}
        likeCount={1280}
        liked
        replyCount={12}
        onOpenReplies={nothing}
      />
      <VarnelCommentItem
        {...others}
        {...mine}
        authorName={person.repeat(6)}
        body={label}
        badge={label}
        createdAt={ago(40)}
        edited
      />
      <VarnelCommentItem
        {...others}
        authorName={person}
        body={sentence}
        rating={4}
        replyToName={person}
        createdAt={ago(3000)}
        likeCount={3}
        isLikePending
        pendingReplyCount={1}
        onOpenReplies={nothing}
      />
      {(['pending', 'rejected'] as const).flatMap((state) =>
        [false, true].map((isEdit) => (
          <CommentSubmissionItem key={state + isEdit} submission={submission(state, isEdit, sentence)} {...mine} />
        )),
      )}
      <VarnelCommentPost
        {...others}
        authorName={person}
        title={title}
        pinLabel={label}
        body={sentence.repeat(4)}
        maxBodyLines={3}
        createdAt={ago(5)}
        likeCount={7}
        replyCount={31}
      />
      <VarnelCommentPost
        {...others}
        {...mine}
        authorName={person.repeat(4)}
        badge={label}
        body={sentence}
        sourceLocale="fr"
        showingSource
        onToggleSource={nothing}
        createdAt={ago(50)}
        replyCount={2}
      />
      <CommentInputBar text={empty!} hint={label} busy={false} onSubmit={nothing} />
      <CommentInputBar
        text={answering!}
        hint={label}
        busy
        answering={{ name: person.repeat(8), onCancel: nothing }}
        onSubmit={nothing}
      />
      <CommentInputBar text={failed!} hint={label} busy={false} error={sentence} onSubmit={nothing} />
      <VarnelContentCard
        authorName={person}
        avatarUrl={facePicture}
        createdAt={ago(3)}
        rating={4}
        body={sentence.repeat(6)}
        cover={<VarnelBookCover title={title} height={44} />}
        targetTitle={title}
        targetSubtitle={person}
        replyCount={12}
        likeCount={1280}
        liked
        onLike={nothing}
        footnote={label}
        onTap={nothing}
      />
    </Stack>
  )
}
