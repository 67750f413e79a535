import type { Context } from 'hono'
import { userOf } from '../answers/users'
import { originOf } from '../answers/works'
import type { Area } from '../area'
import { workOf } from '../library/library'
import { mediaAddress } from '../library/media'
import type { Notice, NoticeEvent } from '../library/notices'
import { PerAccount } from '../per-account'
import type { PostKind } from '../posts'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount } from '../request'
import { type Words, worded } from '../words'

const groups = ['updates_enabled', 'comments_enabled', 'likes_enabled', 'follows_enabled'] as const
type NoticePreferences = Readonly<Record<(typeof groups)[number], boolean>>

/** What an event is called, and where a tap on it leads. */
interface Telling {
  readonly type: 'update' | 'booklist' | 'annotation' | 'comment' | 'like' | 'follow' | 'system'
  /** In Chinese and in English; of who did it, and of what it is about. */
  readonly says: Words
  /** Its kind, and the field that holds the id of what it is about. */
  readonly leadsTo?: readonly [kind: string, field: string]
}

const tellings: Readonly<Record<NoticeEvent, Telling>> = {
  new_chapter: {
    type: 'update',
    says: ['{title} 更新了', '{title} has a new chapter'],
    leadsTo: ['chapter', 'work_id'],
  },
  new_in_booklist: {
    type: 'booklist',
    says: ['书单「{title}」加了新书', '“{title}” has new books'],
    leadsTo: ['collection', 'collection_id'],
  },
  same_passage: {
    type: 'annotation',
    says: ['{name} 也划了你划过的句子', '{name} marked a line that you marked too'],
    leadsTo: ['work_detail', 'work_id'],
  },
  comment_reply: {
    type: 'comment',
    says: ['{name} 回复了你的评论', '{name} replied to your comment'],
    leadsTo: ['work_comments', 'work_id'],
  },
  discussion_reply: {
    type: 'comment',
    says: ['{name} 在书单讨论里回复了你', '{name} replied to you in a booklist'],
    leadsTo: ['collection', 'collection_id'],
  },
  essay_comment: {
    type: 'comment',
    says: ['{name} 评论了你的随笔', '{name} commented on your essay'],
    leadsTo: ['essay', 'essay_id'],
  },
  own_book_comment: {
    type: 'comment',
    says: ['{name} 评论了你们一起读的书', '{name} reviewed a book that you read together'],
    leadsTo: ['personal_library', 'work_id'],
  },
  review_like: {
    type: 'like',
    says: ['{name} 赞了你的书评', '{name} liked your review'],
    leadsTo: ['work_comments', 'work_id'],
  },
  chapter_comment_like: {
    type: 'like',
    says: ['{name} 赞了你的评论', '{name} liked your comment'],
    leadsTo: ['work_comments', 'work_id'],
  },
  essay_like: {
    type: 'like',
    says: ['{name} 赞了你的随笔', '{name} liked your essay'],
    leadsTo: ['essay', 'essay_id'],
  },
  follower: { type: 'follow', says: ['{name} 关注了你', '{name} follows you'] },
  published: {
    type: 'system',
    says: ['你的作品已发布', 'Your work is published'],
    leadsTo: ['creator_work', 'work_id'],
  },
  comment_refused: {
    type: 'system',
    says: ['你的评论没有通过审核', 'Your comment wasn’t published'],
    leadsTo: ['work_comments', 'work_id'],
  },
  welcome: { type: 'system', says: ['欢迎来到书架的另一边', 'Welcome to the other side of the shelf'] },
}

const refusal = [
  '评论里有联系方式。改一改，就可以再发。',
  'It had contact details in it. Change it and send it again.',
] as const

/** What the reader is told of. */
export const notificationsArea: Area = (app, state) => {
  const preferences = new PerAccount<NoticePreferences>(() => ({
    updates_enabled: true,
    comments_enabled: true,
    likes_enabled: true,
    follows_enabled: true,
  }))

  /** The place inside a work, a booklist or an essay. */
  function placeIn(event: NoticeEvent, aboutId: string | null) {
    const chapters = workOf(aboutId ?? '')?.chapters() ?? []
    const first = chapters[0]?.id
    const postId = (kind: PostKind) => state.posts.of(kind).find(({ place }) => place === aboutId)?.id
    if (event === 'new_chapter') return { chapter_id: chapters.at(-1)?.id }
    if (event === 'comment_reply' || event === 'comment_refused') return { chapter_id: first, paragraph_index: 0 }
    if (event === 'chapter_comment_like' || event === 'same_passage') return { chapter_id: first }
    if (event === 'discussion_reply') return { discussion_id: postId('collection_discussion_post') }
    return event === 'essay_comment' ? { comment_id: postId('essay_comment') } : {}
  }

  function answer(c: Context, notice: Notice) {
    const { event, aboutId } = notice
    const { type, says, leadsTo } = tellings[event]
    const actor = notice.actorId ? userOf(c, state, notice.actorId) : null
    const work = aboutId ? workOf(aboutId) : null
    const about = work?.title ?? state.booklists().find(({ id }) => id === aboutId)?.title ?? ''
    const [kind, field] = leadsTo ?? []
    const place = kind && field ? { kind, [field]: aboutId, ...placeIn(event, aboutId) } : null
    const isUpdate = event === 'new_chapter'
    return {
      id: notice.id,
      type,
      title: worded(c, says)
        .replace('{name}', actor?.display_name ?? '')
        .replace('{title}', about),
      body: isUpdate ? (work?.chapters().at(-1)?.title ?? '') : event === 'comment_refused' ? worded(c, refusal) : '',
      work_title: isUpdate ? null : (work?.title ?? null),
      chapter_title: null,
      time: notice.createdAt,
      actor_avatar_url: actor?.avatar_url ?? null,
      target_cover_url: work ? mediaAddress(originOf(c), 'covers', work.id) : null,
      read: notice.readAt !== null,
      target_type: work ? 'work' : notice.actorId ? 'user' : 'system',
      target_id: aboutId ?? notice.actorId ?? '',
      created_at: notice.createdAt,
      read_at: notice.readAt,
      destination: event === 'follower' ? { kind: 'user_profile', user_id: notice.actorId } : place,
      metadata: event === 'comment_refused' ? { source: 'paragraph_comment_rejected' } : {},
    }
  }

  app.get('/api/v1/reader/notifications', (c) => {
    const notices = state.notices.of(requiredAccount(c, state))
    return c.json({ locale: 'zh-Hans', items: notices.map((notice) => answer(c, notice)) })
  })

  app.post('/api/v1/reader/notifications/read-all', (c) => {
    const account = requiredAccount(c, state)
    const notices = state.notices.of(account)
    const read_at = new Date().toISOString()
    state.notices.set(
      account,
      notices.map((notice) => ({ ...notice, readAt: notice.readAt ?? read_at })),
    )
    return c.json({ locale: 'zh-Hans', status: 'read', updated: notices.filter(({ readAt }) => !readAt).length })
  })

  app.post('/api/v1/reader/notifications/:id/read', (c) => {
    const account = requiredAccount(c, state)
    const notices = state.notices.of(account)
    const notice = notices.find(({ id }) => id === c.req.param('id'))
    if (!notice) throw new Refusal(404, 'not_found')
    const readAt = notice.readAt ?? new Date().toISOString()
    state.notices.set(
      account,
      notices.map((it) => (it === notice ? { ...it, readAt } : it)),
    )
    return c.json({ id: notice.id, locale: 'zh-Hans', status: 'read', read_at: readAt })
  })

  app.get('/api/v1/reader/notification-preferences', (c) => c.json(preferences.of(requiredAccount(c, state))))

  app.put('/api/v1/reader/notification-preferences', async (c) => {
    const account = requiredAccount(c, state)
    const changes = Object.entries(await bodyOf(c)).filter(([group]) => groups.some((it) => it === group))
    if (changes.some(([, value]) => typeof value !== 'boolean')) throw new Refusal(400, 'bad_request')
    const former = preferences.of(account)
    return c.json(preferences.set(account, { ...former, ...Object.fromEntries(changes) }))
  })
}
