import {
  date,
  flag,
  int,
  intOrNull,
  list,
  type ModelOf,
  model,
  object,
  pageOf,
  text,
  trimmedOrNull,
} from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { httpUtil } from '../../net/http-util'
import { ReaderFeedCollection } from '../collections/collection'
import { bodyOrSource, ReaderWorkReview } from '../comments/comment'
import { ReaderWorkCardResponse } from '../works/reader-work'

export const ReaderUserStats = model({
  followingCount: int('following_count'),
  followerCount: int('follower_count'),
  workCount: int('work_count'),
  booklistCount: int('booklist_count'),
  reviewCount: int('review_count'),
  personalCollectionSubscriberCount: int('personal_collection_subscriber_count'),
})
export interface ReaderUserStats extends ModelOf<typeof ReaderUserStats> {}

/** Somebody as others see them. */
export const ReaderUserProfile = model({
  userId: text('user_id'),
  displayName: text('display_name'),
  avatarUrl: trimmedOrNull('avatar_url'),
  bio: text('bio'),
  stats: object('stats', ReaderUserStats),
  /** Whether the signed-in reader follows them. */
  following: flag('following'),
  isSelf: flag('is_self'),
  personalCollectionId: trimmedOrNull('personal_collection_id'),
})
export interface ReaderUserProfile extends ModelOf<typeof ReaderUserProfile> {}

/** A follower, or somebody who is followed. */
export const ReaderUserListItem = model({
  userId: text('user_id'),
  displayName: text('display_name'),
  avatarUrl: trimmedOrNull('avatar_url'),
  bio: text('bio'),
  following: flag('following'),
  followedAt: date('followed_at'),
})
export interface ReaderUserListItem extends ModelOf<typeof ReaderUserListItem> {}

export const ReaderUserListResponse = model({ ...pageOf(ReaderUserListItem), total: int('total') })

/** A review, and of which work. */
const UserReview = model({
  review: (map) => ReaderWorkReview({ ...map, body: bodyOrSource(map) }),
  workId: text('work_id'),
  workTitle: text('work_title'),
})
export interface ReaderUserReview extends ModelOf<typeof UserReview> {}

const FollowAnswer = model({
  /** Null when the server doesn't say. */
  followerCount: intOrNull('follower_count'),
})

const open = { authMode: 'optionalToken', queryParameters: { limit: 20 } } as const

/** Readers and authors as others see them, and who follows whom. */
export class ReaderUserApi extends ApiClient {
  profile = (userId: string) =>
    this.read(apiPath`/api/v1/reader/users/${userId}`, ReaderUserProfile, { authMode: 'optionalToken' })

  setFollowing = (userId: string, following: boolean) =>
    this.write(following ? 'POST' : 'DELETE', apiPath`/api/v1/reader/users/${userId}/follow`, FollowAnswer, {
      keepalive: true,
    })

  followers = (userId: string, { cursor, q }: { cursor?: string; q?: string } = {}) =>
    this.read(apiPath`/api/v1/reader/users/${userId}/followers`, ReaderUserListResponse, {
      queryParameters: { q, cursor, limit: 20 },
    })

  following = (userId: string, { cursor, q }: { cursor?: string; q?: string } = {}) =>
    this.read(apiPath`/api/v1/reader/users/${userId}/following`, ReaderUserListResponse, {
      queryParameters: { q, cursor, limit: 20 },
    })

  booklists = (userId: string) =>
    this.read(apiPath`/api/v1/reader/users/${userId}/booklists`, list('items', ReaderFeedCollection), open)

  reviews = (userId: string) =>
    this.read(apiPath`/api/v1/reader/users/${userId}/reviews`, list('items', UserReview), open)

  works = (userId: string) =>
    this.read(apiPath`/api/v1/reader/users/${userId}/works`, list('items', ReaderWorkCardResponse), open)
}

export const readerUserApi = service('ReaderUserApi', () => new ReaderUserApi(find(httpUtil)))
