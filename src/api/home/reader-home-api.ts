import {
  date,
  type Field,
  flag,
  int,
  list,
  looseWord,
  type ModelOf,
  model,
  object,
  pageOf,
  text,
  trimmedOrNull,
} from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { invalidResponse } from '../../net/backend-api-error'
import { httpUtil } from '../../net/http-util'
import { ReaderFeedCollection } from '../collections/collection'
import { essayCards, essays } from '../essays/essay'
import { ReaderWorkCardResponse, ReaderWorkStats } from '../works/reader-work'
import { homeQuestion } from './first-words'

/** A work in a feed, and how others have taken it. */
export const ReaderFeedWork = model(
  {
    work: ReaderWorkCardResponse,
    stats: object('stats', ReaderWorkStats),
    /** The reader has seen it before. */
    viewed: flag('viewed'),
  },
  { hasCover: ({ work }) => Boolean(work.coverUrl?.trim()) },
)
export interface ReaderFeedWork extends ModelOf<typeof ReaderFeedWork> {}

const textOrNothing =
  (key: string): Field<string | null> =>
  (map) => {
    const value = map[key] ?? null
    if (value !== null && typeof value !== 'string') throw invalidResponse()
    return value
  }

const recommended = {
  /** Goes back to the server with reports of what the reader saw, to tell which answer they mean. */
  requestId: textOrNothing('rec_request_id'),
  locale: text('locale'),
  works: list('works', ReaderFeedWork),
  collections: list('collections', ReaderFeedCollection),
}

/** Openings to read, with booklists and essays between them. */
export const ReaderHomeResponse = model({
  ...recommended,
  nextCursor: textOrNothing('next_cursor'),
  essays: essays('essays'),
})
export interface ReaderHomeResponse extends ModelOf<typeof ReaderHomeResponse> {}

/** The same kinds of things at a glance. */
export const ReaderGlanceResponse = model({ ...recommended, essays: essayCards('essays') })
export interface ReaderGlanceResponse extends ModelOf<typeof ReaderGlanceResponse> {}

const activityTypes = ['update', 'new_work', 'booklist', 'discussion', 'review', 'essay'] as const

/** Something that works or people have done whom the reader follows. */
export const ReaderFeedActivity = model({
  activityId: text('activity_id'),
  type: looseWord('type', activityTypes, null),
  actorId: text('actor_id'),
  actorDisplayName: text('actor_display_name'),
  actorAvatarUrl: trimmedOrNull('actor_avatar_url'),
  sourceLocale: trimmedOrNull('source_locale'),
  title: text('title'),
  /** What it leads to, and of which kind that is. */
  targetType: text('target_type'),
  targetId: text('target_id'),
  likeCount: int('like_count'),
  commentCount: int('comment_count'),
  /** The server's own words for when, where `createdAt` is missing. */
  time: text('time'),
  createdAt: date('created_at'),
})
export interface ReaderFeedActivity extends ModelOf<typeof ReaderFeedActivity> {}

const FeedPage = model(pageOf(ReaderFeedActivity))

const first = { limit: 20 }

/** What the server thinks the reader will like, and what happens around them. */
export class ReaderHomeApi extends ApiClient {
  home = (cursor?: string) =>
    this.read(homeQuestion.path, ReaderHomeResponse, {
      ...homeQuestion.options,
      queryParameters: { ...homeQuestion.options.queryParameters, cursor },
    })

  glance = () =>
    this.read('/api/v1/reader/glance', ReaderGlanceResponse, {
      authMode: 'optionalToken',
      queryParameters: { ...first, include_essays: true },
    })

  /** News of what the reader follows. */
  feed = (cursor?: string) =>
    this.read('/api/v1/reader/feed', FeedPage, { queryParameters: { ...first, cursor, include_essays: true } })
}

export const readerHomeApi = service('ReaderHomeApi', () => new ReaderHomeApi(find(httpUtil)))
