import type { Context } from 'hono'
import type { Account } from '../accounts'
import { isSubscribed, ownerLabel, visibleBooklists } from '../answers/booklists'
import { visibleEssays } from '../answers/essays'
import { writerOf } from '../answers/users'
import { commentsOn } from '../answers/works'
import { titleFor } from '../editions'
import { worksOf } from '../library/authors'
import { idOf } from '../library/ids'
import { workOf } from '../library/library'
import { personOf } from '../library/people'
import { receptionOf } from '../library/reception'
import { daysAgo } from '../library/times'
import type { State } from '../state'
import { worded } from '../words'

const languageOf = (userId: string | null) => personOf(userId ?? '')?.language ?? null

/** What those whom a reader follows have been doing, the newest first. */
export function feedOf(c: Context, state: State, account: Account) {
  const follows = state.follows.of(account)
  const by = (userId: string) => {
    const { user_id, user_display_name, user_avatar_url } = writerOf(c, state, userId)
    return { actor_id: user_id, actor_display_name: user_display_name, actor_avatar_url: user_avatar_url }
  }

  const essays = visibleEssays(c, state).filter(({ userId }) => follows.includes(userId))
  const reviews = state.posts.of('work_comment').filter((post) => follows.includes(post.userId) && !post.parentId)
  const works = follows.flatMap((userId) => worksOf(userId).map((work) => ({ userId, work })))
  const booklists = visibleBooklists(state, account).filter((list) => isSubscribed(state, account, list))

  const activities = [
    ...essays.map((essay) => ({
      ...by(essay.userId),
      type: 'essay',
      title: essay.title ?? worded(c, ['随笔', 'Essay']),
      source_locale: languageOf(essay.userId),
      target_type: 'essay',
      target_id: essay.id,
      like_count: essay.likes,
      comment_count: state.posts.of('essay_comment').filter(({ place }) => place === essay.id).length,
      created_at: essay.createdAt,
    })),
    ...reviews.map((post) => ({
      ...by(post.userId),
      type: 'review',
      title: workOf(post.place)?.title ?? '',
      source_locale: post.locale,
      target_type: 'work',
      target_id: post.place,
      like_count: state.posts.likesOf(post),
      comment_count: state.posts.repliesTo(post, account).length,
      created_at: post.createdAt,
    })),
    ...works.map(({ userId, work }) => ({
      ...by(userId),
      type: work.status === 'serializing' ? 'update' : 'new_work',
      title: titleFor(c, state, work),
      source_locale: work.language,
      target_type: 'work',
      target_id: work.id,
      like_count: receptionOf(work).onShelves,
      comment_count: commentsOn(state, work),
      created_at: daysAgo(receptionOf(work).age / 10),
    })),
    ...booklists.map((list) => ({
      actor_id: list.ownerId ?? '',
      actor_display_name: ownerLabel(c, state, list),
      actor_avatar_url: null,
      type: 'booklist',
      title: list.title,
      source_locale: languageOf(list.ownerId),
      target_type: 'collection',
      target_id: list.id,
      like_count: 0,
      comment_count: 0,
      created_at: list.updatedAt,
    })),
  ]
  return activities
    .sort((a, b) => b.created_at.localeCompare(a.created_at))
    .map((activity) => ({
      activity_id: idOf('activity', `${activity.type}${activity.actor_id}${activity.target_id}`),
      time: activity.created_at,
      ...activity,
    }))
}
