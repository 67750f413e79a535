import { type Json, jsonMap, withoutNulls } from '../../core/json'
import {
  date,
  type Field,
  flag,
  list,
  looseWord,
  type ModelOf,
  model,
  objectOrNull,
  text,
  trimmedOrNull,
} from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { httpUtil } from '../../net/http-util'

const types = ['update', 'booklist', 'annotation', 'comment', 'like', 'follow', 'system'] as const

/** Where a tap on a notification leads. */
const Destination = model({
  kind: text('kind'),
  workId: text('work_id'),
  chapterId: trimmedOrNull('chapter_id'),
  collectionId: text('collection_id'),
  booklistId: text('booklist_id'),
  discussionId: trimmedOrNull('discussion_id'),
  replyId: trimmedOrNull('reply_id'),
})
export interface ReaderNotificationDestination extends ModelOf<typeof Destination> {}

/** Where the server names no place in a work or a discussion, what it says of the notification may. */
const destination: Field<ReaderNotificationDestination | null> = (map) =>
  objectOrNull('destination', (place) =>
    Destination({ ...placeFrom(jsonMap(map, 'metadata'), place), ...withoutNulls(place) }),
  )(map)

function placeFrom(metadata: Json, { kind, collection_id }: Json): Json {
  if (kind === 'work_detail') return { chapter_id: metadata.first_chapter_id ?? metadata.chapter_id }
  if (kind !== 'collection' || !collection_id || metadata.collection_id !== collection_id) return {}
  const { source, parent_post_id, post_id, reply_id } = metadata
  const isReply = source === 'discussion_post_rejected' && Boolean(parent_post_id)
  return isReply ? { discussion_id: parent_post_id, reply_id: post_id } : { discussion_id: post_id, reply_id }
}

export const ReaderNotification = model({
  id: text('id'),
  type: looseWord('type', types, null),
  title: text('title'),
  body: text('body'),
  read: flag('read'),
  targetId: text('target_id'),
  createdAt: date('created_at'),
  destination,
})
export interface ReaderNotification extends ModelOf<typeof ReaderNotification> {}

const path = '/api/v1/reader/notifications'

/** What the reader is told of. */
export class ReaderNotificationApi extends ApiClient {
  /** The whole inbox, the newest first. */
  list = () => this.read(path, list('items', ReaderNotification), { queryParameters: { include_essays: true } })

  markRead = (notificationId: string) => this.write('POST', `${path}/${apiPath`${notificationId}`}/read`)
}

export const readerNotificationApi = service('ReaderNotificationApi', () => new ReaderNotificationApi(find(httpUtil)))
