/*
 * Fetches what the reader has liked: comments on chapters and paragraphs, reviews and posts in
 * discussions. A single flat model serves all these kinds, so a caller has to look at `kind`
 * before relying on fields such as `rating` or `paragraphIndex`. An entry of an unknown kind is
 * parsed with `kind` null and then left out by the filter in `list`.
 */
import {
  date,
  int,
  intOrNull,
  list,
  type ModelOf,
  model,
  text,
  trimmedOrNull,
  unlessFalse,
  word,
} from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'
import { discussedBooklist } from './recently-viewed'

/**
 * Both the parser and the type are derived from this array. A kind that is added here is let
 * through by `list`; until then its entries are dropped.
 */
export const likedKinds = ['chapter_comment', 'paragraph_comment', 'work_review', 'collection_discussion_post'] as const
export type ReaderLikedKind = (typeof likedKinds)[number]

/** Something that somebody wrote and the reader likes. Which place it names depends on its kind. */
export const ReaderLikedItem = model({
  kind: word('kind', likedKinds, null),
  id: text('id'),
  authorName: text('user_display_name'),
  avatarUrl: trimmedOrNull('user_avatar_url'),
  body: text('body'),
  /** Of a review. */
  rating: intOrNull('rating'),
  likeCount: int('like_count'),
  liked: unlessFalse('liked'),
  replyCount: int('reply_count'),
  createdAt: date('created_at'),
  workId: text('work_id'),
  workTitle: text('work_title'),
  workCoverUrl: trimmedOrNull('work_cover_url'),
  chapterId: text('chapter_id'),
  chapterTitle: text('chapter_title'),
  paragraphIndex: intOrNull('paragraph_index'),
  ...discussedBooklist,
})
export interface ReaderLikedItem extends ModelOf<typeof ReaderLikedItem> {}

export class ReaderLikedContentApi extends ApiClient {
  /** The latest hundred; there is no next page. */
  list = () =>
    this.read(
      '/api/v1/reader/liked-content',
      list('items', ReaderLikedItem, ({ kind }) => kind !== null),
      { queryParameters: { limit: 100 } },
    )
}

export const readerLikedContentApi = service('ReaderLikedContentApi', () => new ReaderLikedContentApi(find(httpUtil)))
