import type { ComponentChildren } from 'preact'
import { ExploreDiscussionPost } from '../../api/explore/discussions'
import { VarnelDiscussionPostRow } from '../../common/comments/varnel-discussion-post-row'
import type { DiscussionPosts } from './discussion-posts'
import { openCollection } from './open-from-explore'

interface ExplorePostRowProps {
  readonly item: ExploreDiscussionPost
  readonly reactions: DiscussionPosts
  readonly leading?: ComponentChildren
  readonly meta?: string
  readonly 'data-key': string
}

export function ExplorePostRow({ item, reactions, ...rest }: ExplorePostRowProps) {
  const { post, collectionId, collectionTitle } = item
  return (
    <VarnelDiscussionPostRow
      {...rest}
      {...reactions.textOf(item)}
      authorName={post.userDisplayName}
      sourceLocale={post.sourceLocale}
      createdAt={post.createdAt}
      contextTitle={collectionTitle}
      onContextTap={() => openCollection(collectionId)}
      showingSource={post.hasSourceToggle ? reactions.showsSource(item) : undefined}
      onToggleSource={() => reactions.toggleSource(item)}
      replyCount={post.replyCount}
      likeCount={reactions.likeCount(item)}
      liked={reactions.isLiked(item)}
      onLike={() => reactions.toggleLike(item)}
      onTap={() => openCollection(collectionId, { discussionId: post.id })}
    />
  )
}

/** Words of a usual length, for the rows that show until the first posts have come. */
export const samplePost = ExploreDiscussionPost({
  post: {
    id: 'sample',
    collection_id: 'sample',
    user: 'Somebody',
    body: 'A post of usual length\nand a few more words about what its writer has in mind, in two lines or so.',
  },
  collection_title: 'A booklist',
})
