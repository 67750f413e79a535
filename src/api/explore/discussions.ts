import { date, double, type Field, int, list, type ModelOf, model, object, text, trimmedOrNull } from '../../core/model'
import { ReaderBooklistDiscussionPost } from '../collections/discussion'
import { ExploreBooklist, requiredInt, requiredPageOf, requiredText } from './explore-lists'

/** A work of a booklist, as far as small pictures of the list show it. */
const Cover = model({ coverUrl: trimmedOrNull('cover_url'), sourceLocale: trimmedOrNull('source_locale') })

const Participant = model({ displayName: text('display_name'), avatarUrl: trimmedOrNull('avatar_url') })

/** One thread in a booklist's discussion. */
const Topic = model({
  postId: text('post_id'),
  body: text('body'),
  replyCount: int('reply_count'),
  participants: list('participants', Participant),
  lastRepliedAt: date('last_replied_at'),
})
export interface ExploreDiscussionTopic extends ModelOf<typeof Topic> {}

/** A booklist that is talked about, with its newest threads. */
export const ExploreDiscussionCollection = model({
  collection: object('collection', ExploreBooklist),
  /** Of all threads, also those that are not among `topics`. */
  topicCount: int('topic_count'),
  topics: list('topics', Topic),
})
export interface ExploreDiscussionCollection extends ModelOf<typeof ExploreDiscussionCollection> {}

export const ExploreDiscussionCollectionPage = model(requiredPageOf(ExploreDiscussionCollection))

const discussionPost: Field<ReaderBooklistDiscussionPost> = (map) => {
  requiredText('id')(map)
  return ReaderBooklistDiscussionPost(map)
}

const postFields = {
  post: object('post', discussionPost),
  collectionId: object('post', requiredText('collection_id')),
  collectionTitle: text('collection_title'),
  covers: list('covers', Cover),
}

/** A post, and the booklist in whose discussion it stands. */
export const ExploreDiscussionPost = model(postFields)
export interface ExploreDiscussionPost extends ModelOf<typeof ExploreDiscussionPost> {}

export const ExploreDiscussionPostPage = model(requiredPageOf(ExploreDiscussionPost))

export const ExploreTrendingPost = model({
  ...postFields,
  rank: requiredInt('rank'),
  /** How much is going on there, in the measure of its board. */
  heat: object('metric', (metric) => Math.round(double('value')(metric))),
})
export interface ExploreTrendingPost extends ModelOf<typeof ExploreTrendingPost> {}

/** A booklist in whose discussion the reader takes part. */
export const ExploreFrequentCollection = model({
  collectionId: requiredText('collection_id'),
  title: text('title'),
  level: int('level'),
  readSeconds: int('read_seconds'),
  covers: list('covers', Cover),
})
export interface ExploreFrequentCollection extends ModelOf<typeof ExploreFrequentCollection> {}
