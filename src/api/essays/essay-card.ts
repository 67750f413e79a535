/*
 * Describes an essay as a card and the two kinds of pages that carry cards: a plain one, and one
 * for a topic that adds the topic and its essay count. Both build on the same `pageOf` fields with
 * the same `hasEssayId` check.
 */
import {
  date,
  int,
  intOrNull,
  looseFlag,
  type ModelOf,
  model,
  object,
  pageOf,
  text,
  trimmed,
  trimmedOrNull,
} from '../../core/model'
import { essayImageOrNull, essayTopics, hasEssayId, ReaderEssayAuthor, ReaderEssayTopic } from './essay'

/** An essay as lists show it. */
export const ReaderEssayCard = model({
  essayId: text('essay_id'),
  author: object('author', ReaderEssayAuthor),
  title: trimmedOrNull('title'),
  excerpt: trimmed('excerpt'),
  coverImage: essayImageOrNull('cover_image'),
  imageCount: int('image_count'),
  topics: essayTopics,
  likeCount: int('like_count'),
  commentCount: int('comment_count'),
  liked: looseFlag('liked'),
  firstPublishedAt: date('first_published_at'),
  position: intOrNull('position'),
})
export interface ReaderEssayCard extends ModelOf<typeof ReaderEssayCard> {}

export const ReaderEssayCardPage = model(pageOf(ReaderEssayCard, hasEssayId))
export interface ReaderEssayCardPage extends ModelOf<typeof ReaderEssayCardPage> {}

/**
 * The count lies inside the server's `topic` object but stands beside `topic` here: { topic: {
 * essay_count: 12 } } gives an `essayCount` of 12.
 */
export const ReaderEssayTopicPage = model({
  ...pageOf(ReaderEssayCard, hasEssayId),
  topic: object('topic', ReaderEssayTopic),
  essayCount: object('topic', int('essay_count')),
})
export interface ReaderEssayTopicPage extends ModelOf<typeof ReaderEssayTopicPage> {}
