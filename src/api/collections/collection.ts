import {
  doubleOrNull,
  int,
  intOrNull,
  list,
  looseFlag,
  type ModelOf,
  model,
  text,
  textOrNull,
  texts,
} from '../../core/model'

/** A work in a booklist, and why it stands there. */
export const ReaderFeedCollectionWork = model({
  workId: text('work_id'),
  title: text('title'),
  author: text('author'),
  coverUrl: textOrNull('cover_url'),
  sourceLocale: textOrNull('source_locale'),
  recommendationReason: textOrNull('recommendation_reason'),
  ratingAverage: doubleOrNull('rating_average'),
})
export interface ReaderFeedCollectionWork extends ModelOf<typeof ReaderFeedCollectionWork> {}

/** A booklist as feeds and lists show it. */
export const ReaderFeedCollection = model({
  collectionId: text('collection_id'),
  title: text('title'),
  ownerLabel: text('owner_label'),
  description: text('description'),
  bookCount: int('book_count'),
  subscriberCount: int('subscriber_count'),
  tags: texts('tags'),
  books: list('books', ReaderFeedCollectionWork),
  subscribed: looseFlag('subscribed'),
  /** Its place among the other items of a feed, where the server gives one. */
  position: intOrNull('position'),
})
export interface ReaderFeedCollection extends ModelOf<typeof ReaderFeedCollection> {}
