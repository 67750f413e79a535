import { date, int, looseWord, type ModelOf, model, pageOf, text, trimmedOrNull } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'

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

/** News of whom and what the reader follows. */
export class ReaderActivityApi extends ApiClient {
  feed = (cursor?: string) =>
    this.read('/api/v1/reader/feed', FeedPage, { queryParameters: { limit: 20, cursor, include_essays: true } })
}

export const readerActivityApi = service('ReaderActivityApi', () => new ReaderActivityApi(find(httpUtil)))
