import type { Context } from 'hono'
import type { Account } from '../accounts'
import { paragraphIdOf } from '../library/chapter'
import { chapterOf } from '../library/library'
import { limitOf } from '../paging'
import type { Post } from '../posts'
import { Refusal } from '../refusal'
import { accountOf } from '../request'
import type { State } from '../state'
import { userOf, writerOf } from './users'

/** What every kind of post says of itself. */
function said(c: Context, state: State, post: Post) {
  const account = accountOf(c, state)
  return {
    ...writerOf(c, state, post.userId),
    body: post.body,
    source_body: post.body,
    source_locale: post.locale,
    like_count: state.posts.likesOf(post),
    liked: state.posts.isLikedBy(account, post),
    created_at: post.createdAt,
    edited_at: post.editedAt ?? null,
    status: post.status,
  }
}

export function replyAnswer(c: Context, state: State, reply: Post) {
  const answered = reply.replyToId ? state.posts.byId(reply.replyToId) : null
  const reply_to_display_name = answered ? (userOf(c, state, answered.userId)?.display_name ?? null) : null
  return { reply_id: reply.id, ...said(c, state, reply), reply_to_display_name }
}

/** How many replies a post has, and the first few of them. */
export function repliesOf(c: Context, state: State, post: Post) {
  const replies = state.posts.repliesTo(post, accountOf(c, state))
  return { reply_count: replies.length, replies: replies.slice(0, 2).map((reply) => replyAnswer(c, state, reply)) }
}

/** A comment on a paragraph or on a whole chapter. */
export function commentAnswer(c: Context, state: State, post: Post) {
  const { paragraphIndex } = post
  return {
    comment_id: post.id,
    work_id: chapterOf(post.place)?.work.id ?? '',
    chapter_id: post.place,
    paragraph_id: paragraphIndex === undefined ? '' : paragraphIdOf(post.place, paragraphIndex),
    paragraph_index: paragraphIndex ?? 0,
    ...said(c, state, post),
    ...repliesOf(c, state, post),
    anchor_status: post.textSince === 'gone' ? 'orphaned' : (post.textSince ?? 'active'),
    anchor_source_version: 1,
  }
}

export function reviewAnswer(c: Context, state: State, post: Post) {
  const likes = state.posts.likesOf(post)
  const stars = post.stars ?? ownStars(state, post)
  return {
    review_id: post.id,
    ...said(c, state, post),
    rating: stars,
    helpful_count: likes,
    ...repliesOf(c, state, post),
  }
}

/** A reader rates apart from what they write. */
function ownStars({ accounts, ratings }: State, { userId, place }: Post): number {
  const account = accounts.byId(userId)
  return (account && ratings.of(account).find(({ workId }) => workId === place)?.stars) || 0
}

export function requiredPost({ posts }: State, id: string, kind: Post['kind']): Post {
  const post = posts.of(kind).find((it) => it.id === id)
  if (!post) throw new Refusal(404, 'not_found')
  return post
}

/** Only who wrote it may change it. */
export function ownPost(state: State, { userId }: Account, id: string, kind: Post['kind']): Post {
  const post = requiredPost(state, id, kind)
  if (post.userId !== userId) throw new Refusal(403, 'forbidden')
  return post
}

/** What a reader wrote that has not been let through. */
export const submissionAnswer = (post: Post) => ({
  id: post.id,
  parent_id: post.parentId ?? null,
  chapter_id: post.kind.endsWith('chapter_comment') || post.kind === 'paragraph_comment' ? post.place : null,
  paragraph_id: post.paragraphIndex === undefined ? null : paragraphIdOf(post.place, post.paragraphIndex),
  body: (post.change ?? post).body,
  source_locale: post.locale,
  review_state: (post.change ?? post).status,
  status: (post.change ?? post).status,
  review_reason_category: (post.change ?? post).status === 'rejected' ? 'policy_violation' : null,
  created_at: post.createdAt,
  is_edit: post.change !== undefined,
  editable: true,
  target_type: post.kind,
})

export const firstOf = (c: Context, posts: readonly Post[]): readonly Post[] => posts.slice(0, limitOf(c, 100))
