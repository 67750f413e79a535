/*
 * Describes the entries of the two lists of things viewed recently, works and discussion posts.
 * The fields that name a post's booklist stand apart as a plain object, so that other models can
 * spread them in as well.
 */
import { date, intOrNull, list, type ModelOf, model, text, trimmedOrNull } from '../../core/model'

export const ReaderRecentlyViewedItem = model({
  workId: text('work_id'),
  title: text('title'),
  author: text('author'),
  sourceLocale: trimmedOrNull('source_locale'),
  coverUrl: trimmedOrNull('cover_url'),
  lastSeenAt: date('last_seen_at'),
})
export interface ReaderRecentlyViewedItem extends ModelOf<typeof ReaderRecentlyViewedItem> {}

const Cover = model({ coverUrl: trimmedOrNull('cover_url'), sourceLocale: trimmedOrNull('source_locale') })

/** In whose discussion a post stands. */
export const discussedBooklist = {
  collectionId: text('collection_id'),
  collectionTitle: text('collection_title'),
  collectionAvatarUrl: trimmedOrNull('collection_avatar_url'),
  collectionCovers: list('collection_covers', Cover),
  curator: text('curator'),
}

/**
 * The shared fields lie flat beside those of the post, so a name used in both would be overwritten
 * by the later one. Counts may be null, which callers must handle.
 */
export const ReaderRecentDiscussion = model({
  ...discussedBooklist,
  id: text('id'),
  /** Who wrote it, by name. */
  user: text('user'),
  avatarUrl: trimmedOrNull('avatar_url'),
  body: text('body'),
  likeCount: intOrNull('like_count'),
  replyCount: intOrNull('reply_count'),
  createdAt: date('created_at'),
  lastSeenAt: date('last_seen_at'),
})
export interface ReaderRecentDiscussion extends ModelOf<typeof ReaderRecentDiscussion> {}
