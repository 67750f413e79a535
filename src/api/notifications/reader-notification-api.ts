/*
 * Reads the reader's inbox and notification switches, and reports what was read or switched. The
 * least direct part is a notification's destination: it is pieced together from the `destination`
 * and `metadata` objects of the same entry before the model reads it. Unknown notification types
 * and rejection sources turn into null, whereas a switch that is no boolean makes the whole answer
 * fail.
 */
import { type Json, jsonMap, withoutNulls } from '../../core/json'
import {
  date,
  type Field,
  flag,
  intOrNull,
  list,
  looseWord,
  type ModelOf,
  model,
  object,
  objectOrNull,
  text,
  trimmedOrNull,
  word,
} from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { invalidResponse } from '../../net/backend-api-error'
import { httpUtil } from '../../net/http-util'

/**
 * The type below is derived from this list, so a new word needs adding only here; until then
 * `type` is null for it.
 */
export const notificationTypes = ['update', 'booklist', 'annotation', 'comment', 'like', 'follow', 'system'] as const
export type ReaderNotificationType = (typeof notificationTypes)[number]

/**
 * A negative index counts as no place: -1 gives null, while 0 stays 0 and means a real paragraph.
 */
const paragraphIndex: Field<number | null> = (map) => {
  const index = intOrNull('paragraph_index')(map)
  return index !== null && index < 0 ? null : index
}

/** Where a tap on a notification leads. */
const Destination = model({
  kind: text('kind'),
  workId: text('work_id'),
  chapterId: trimmedOrNull('chapter_id'),
  paragraphId: trimmedOrNull('paragraph_id'),
  paragraphIndex,
  commentId: text('comment_id'),
  collectionId: text('collection_id'),
  booklistId: text('booklist_id'),
  discussionId: trimmedOrNull('discussion_id'),
  replyId: trimmedOrNull('reply_id'),
  essayId: trimmedOrNull('essay_id'),
  userId: text('user_id'),
})
export interface ReaderNotificationDestination extends ModelOf<typeof Destination> {}

/** Where the server names no place in a work or a discussion, what it says of the notification may. */
const destination: Field<ReaderNotificationDestination | null> = (map) =>
  objectOrNull('destination', (place) => {
    // `metadata` lies beside `destination` in the notification, so it is taken from the outer
    // `map`, not from `place`.
    const metadata = jsonMap(map, 'metadata')
    // Later spreads win below, so this `paragraph_index` only fills a gap: with 4 here and null in
    // `place` the result is 4, with 2 in `place` it is 2. Without `withoutNulls`, a null in
    // `place` would wipe out what was found here.
    const { paragraph_id, paragraph_index } = metadata
    return Destination({ paragraph_index, ...placeFrom(metadata, place), ...withoutNulls(place), paragraph_id })
  })(map)

/**
 * Finds a chapter or a discussion in the metadata for kinds of destination that may lack one. Its
 * result is spread before the fields of `place`, so whatever the server names there outranks it.
 */
function placeFrom(metadata: Json, { kind, collection_id }: Json): Json {
  // The first chapter is preferred; `chapter_id` serves only where that is null or missing.
  if (kind === 'work_detail') return { chapter_id: metadata.first_chapter_id ?? metadata.chapter_id }
  // The metadata must speak of the same collection, or its post ids would lead into another one.
  // The test for an empty `collection_id` comes first because two missing ids would compare as
  // equal.
  if (kind !== 'collection' || !collection_id || metadata.collection_id !== collection_id) return {}
  const { source, parent_post_id, post_id, reply_id } = metadata
  // A rejected post with a parent is itself the reply: post 12 under parent 7 gives discussion 7
  // and reply 12. In the other cases `post_id` is the discussion and `reply_id` is taken as it is.
  const isReply = source === 'discussion_post_rejected' && Boolean(parent_post_id)
  return isReply ? { discussion_id: parent_post_id, reply_id: post_id } : { discussion_id: post_id, reply_id }
}

/**
 * With any other source, or none, `rejected` is null.
 */
const rejectedSources = [
  'work_comment_rejected',
  'chapter_comment_rejected',
  'paragraph_comment_rejected',
  'discussion_post_rejected',
] as const

/**
 * An unknown `type` gives null and the entry stays in the list. `hasBody` is worked out from the
 * body and is false for blanks alone.
 */
export const ReaderNotification = model(
  {
    id: text('id'),
    type: looseWord('type', notificationTypes, null),
    title: text('title'),
    body: text('body'),
    workTitle: trimmedOrNull('work_title'),
    chapterTitle: trimmedOrNull('chapter_title'),
    /** When it happened, in the server's words. */
    time: text('time'),
    actorAvatarUrl: trimmedOrNull('actor_avatar_url'),
    targetCoverUrl: trimmedOrNull('target_cover_url'),
    read: flag('read'),
    targetId: text('target_id'),
    createdAt: date('created_at'),
    destination,
    /** What kind of the reader's own words was not published, when that is the news. */
    rejected: object('metadata', word('source', rejectedSources, null)),
  },
  { hasBody: ({ body }) => body.trim() !== '' },
)
export interface ReaderNotification extends ModelOf<typeof ReaderNotification> {}

/**
 * Makes a strict reader for one switch. A missing value throws as well, so a switch is never shown
 * as off just because the server left it out.
 */
const preference =
  (key: string): Field<boolean> =>
  ({ [key]: value }) => {
    if (typeof value !== 'boolean') throw invalidResponse()
    return value
  }

/** Which news the reader wants. */
export const ReaderInboxPreferences = model(
  {
    updates: preference('updates_enabled'),
    comments: preference('comments_enabled'),
    likes: preference('likes_enabled'),
    follows: preference('follows_enabled'),
  },
  { isMixed: ({ comments, likes, follows }) => comments !== likes || likes !== follows },
)
export interface ReaderInboxPreferences extends ModelOf<typeof ReaderInboxPreferences> {}

const path = '/api/v1/reader/notifications'
const preferencesPath = '/api/v1/reader/notification-preferences'
/**
 * Shared by `list` and `markAllRead`, so that marking all covers the essays which the list shows.
 */
const queryParameters = { include_essays: true }

/** What the reader is told of. */
export class ReaderNotificationApi extends ApiClient {
  /** The whole inbox. */
  list = () => this.read(path, list('items', ReaderNotification), { queryParameters })

  markRead = (notificationId: string) => this.write('POST', `${path}/${apiPath`${notificationId}`}/read`)

  /**
   * The null stands in the reader's place, so that the options can follow; nothing is read from
   * the answer.
   */
  markAllRead = () => this.write('POST', `${path}/read-all`, null, { queryParameters })

  preferences = () => this.read(preferencesPath, ReaderInboxPreferences)

  /** What people do is switched on and off together. */
  setPreferences = (group: 'updates' | 'interactions', enabled: boolean) => {
    // One switch sets all three alike, so kinds that differed before, which `isMixed` tells, are
    // level afterwards.
    const interactions = { comments_enabled: enabled, likes_enabled: enabled, follows_enabled: enabled }
    // Only the chosen group's fields are sent, but the answer must hold all four switches or the
    // strict readers reject it.
    const data = group === 'updates' ? { updates_enabled: enabled } : interactions
    return this.write('PUT', preferencesPath, ReaderInboxPreferences, { data })
  }
}

export const readerNotificationApi = service('ReaderNotificationApi', () => new ReaderNotificationApi(find(httpUtil)))
