import type { Context } from 'hono'
import { imageSize } from '../image-size'
import type { Block, Essay } from '../library/essays'
import { readMedia } from '../library/media'
import type { Post } from '../posts'
import { Refusal } from '../refusal'
import { accountOf } from '../request'
import type { State } from '../state'
import { userOf } from './users'
import { originOf } from './works'

/** A picture that somebody sent for an essay, or one of the library that an essay shows. */
export function essayImage({ essayImages }: State, id: string) {
  return essayImages.get(id) ?? readMedia('covers', id) ?? readMedia('photos', id)
}

const imageAnswer = (c: Context, state: State, imageId: string) => {
  const image = essayImage(state, imageId)
  if (!image) return null
  const size = imageSize(image.bytes)
  return {
    image_id: imageId,
    url: `${originOf(c)}/api/v1/reader/essay-images/${imageId}`,
    width: size?.width ?? null,
    height: size?.height ?? null,
  }
}

const blockAnswer = (c: Context, state: State, block: Block) =>
  block.type === 'text' ? block : { type: 'image', image: imageAnswer(c, state, block.imageId) }

export function essayAuthor(c: Context, state: State, userId: string) {
  const user = userOf(c, state, userId)
  return { user_id: userId, display_name: user?.display_name ?? '', avatar_url: user?.avatar_url ?? null }
}

/** What the short and the full form of an essay have in common. */
function heading(c: Context, state: State, essay: Essay) {
  const account = accountOf(c, state)
  const liked = !!account && state.likedEssays.of(account).includes(essay.id)
  return {
    essay_id: essay.id,
    author: essayAuthor(c, state, essay.userId),
    title: essay.title,
    topics: essay.topics.map((key) => ({ key, display_name: key })),
    like_count: essay.likes + (liked ? 1 : 0),
    comment_count: state.posts.of('essay_comment').filter(({ place }) => place === essay.id).length,
    liked,
    first_published_at: essay.status === 'visible' ? essay.createdAt : null,
  }
}

export function essayCard(c: Context, state: State, essay: Essay) {
  const images = essay.blocks.flatMap((block) =>
    block.type === 'image' ? (imageAnswer(c, state, block.imageId) ?? []) : [],
  )
  const text = essay.blocks.flatMap((block) => (block.type === 'text' ? block.text : [])).join(' ')
  return {
    ...heading(c, state, essay),
    excerpt: text.length > 120 ? `${[...text].slice(0, 119).join('')}…` : text,
    cover_image: images[0] ?? null,
    image_count: images.length,
  }
}

export function essayDetail(c: Context, state: State, essay: Essay) {
  const account = accountOf(c, state)
  const favorited = !!account && state.favoriteEssays.of(account).includes(essay.id)
  return {
    ...heading(c, state, essay),
    blocks: essay.blocks.map((block) => blockAnswer(c, state, block)),
    status: essay.status,
    favorite_count: essay.favorites + (favorited ? 1 : 0),
    favorited,
    is_owner: account?.userId === essay.userId,
    edited_at: essay.editedAt,
    created_at: essay.createdAt,
    pending_edit: null,
  }
}

/** Essays that the reader may see: those that were let through, and their own. */
export function visibleEssays(c: Context, state: State): readonly Essay[] {
  const account = accountOf(c, state)
  const blocked = account ? state.blockedUsers.of(account) : []
  return state
    .essays()
    .filter(({ status, userId }) => userId === account?.userId || (status === 'visible' && !blocked.includes(userId)))
}

export function requiredEssay(c: Context, state: State, id: string): Essay {
  const essay = visibleEssays(c, state).find((it) => it.id === id)
  if (!essay) throw new Refusal(404, 'not_found')
  return essay
}

export function essayComment(c: Context, state: State, post: Post): object {
  const answered = post.replyToId ? state.posts.byId(post.replyToId) : null
  const account = accountOf(c, state)
  const replies = post.parentId ? [] : state.posts.repliesTo(post, account)
  return {
    comment_id: post.id,
    essay_id: post.place,
    author: essayAuthor(c, state, post.userId),
    body: post.body,
    parent_comment_id: post.parentId ?? null,
    reply_to: answered ? essayAuthor(c, state, answered.userId) : null,
    created_at: post.createdAt,
    reply_count: replies.length,
    replies: replies.slice(0, 2).map((reply) => essayComment(c, state, reply)),
    can_delete: account?.userId === post.userId,
    status: post.status,
  }
}
