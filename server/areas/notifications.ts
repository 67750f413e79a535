import type { Context } from 'hono'
import { userOf } from '../answers/users'
import { isAskedInChinese, originOf } from '../answers/works'
import type { Area } from '../area'
import { workOf } from '../library/library'
import { mediaAddress } from '../library/media'
import type { Notice } from '../library/notices'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount } from '../request'

const groups = ['updates_enabled', 'comments_enabled', 'likes_enabled', 'follows_enabled'] as const
export type NoticePreferences = Readonly<Record<(typeof groups)[number], boolean>>

type Says = readonly [chinese: (name: string) => string, english: (name: string) => string]

const words: Readonly<Record<Notice['type'], Says>> = {
  update: [() => '更新了新章节', () => 'has a new chapter'],
  booklist: [() => '有新的书', () => 'has new books'],
  comment: [(name) => `${name} 回复了你的评论`, (name) => `${name} replied to your comment`],
  like: [(name) => `${name} 赞了你的评论`, (name) => `${name} liked your comment`],
  follow: [(name) => `${name} 关注了你`, (name) => `${name} follows you`],
  system: [() => '欢迎来到书架的另一边', () => 'Welcome to the other side of the shelf'],
}

/** What the reader is told of. */
export const notificationsArea: Area = (app, state) => {
  function answer(c: Context, notice: Notice) {
    const actor = notice.actorId ? userOf(c, state, notice.actorId) : null
    const work = notice.workId ? workOf(notice.workId) : null
    const title = words[notice.type][isAskedInChinese(c) ? 0 : 1](actor?.display_name ?? '')
    const chapter = work?.chapters().at(-1)
    const byType = {
      update: { kind: 'chapter', work_id: work?.id, chapter_id: chapter?.id },
      follow: { kind: 'user_profile', user_id: notice.actorId },
      system: null,
    }
    const comments = {
      kind: 'work_comments',
      work_id: work?.id,
      chapter_id: work?.chapters()[0]?.id,
      paragraph_index: 0,
    }
    return {
      id: notice.id,
      type: notice.type,
      title: notice.type === 'update' && work ? `${work.title} ${title}` : title,
      body: notice.type === 'update' ? (chapter?.title ?? '') : '',
      work_title: work?.title ?? null,
      chapter_title: notice.type === 'update' ? (chapter?.title ?? null) : null,
      time: notice.createdAt,
      actor_avatar_url: actor?.avatar_url ?? null,
      target_cover_url: work ? mediaAddress(originOf(c), 'covers', work.id) : null,
      read: notice.readAt !== null,
      target_type: work ? 'work' : notice.actorId ? 'user' : 'system',
      target_id: work?.id ?? notice.actorId ?? '',
      created_at: notice.createdAt,
      read_at: notice.readAt,
      destination: notice.type in byType ? byType[notice.type as keyof typeof byType] : comments,
      metadata: {},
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

  app.get('/api/v1/reader/notification-preferences', (c) =>
    c.json(state.noticePreferences.of(requiredAccount(c, state))),
  )

  app.put('/api/v1/reader/notification-preferences', async (c) => {
    const account = requiredAccount(c, state)
    const changes = Object.entries(await bodyOf(c)).filter(([group]) => groups.some((it) => it === group))
    if (changes.some(([, value]) => typeof value !== 'boolean')) throw new Refusal(400, 'bad_request')
    const former = state.noticePreferences.of(account)
    return c.json(state.noticePreferences.set(account, { ...former, ...Object.fromEntries(changes) }))
  })
}
