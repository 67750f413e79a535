import type { ExploreDiscussionCollection, ExploreDiscussionTopic } from '../../api/explore/discussions'
import { avatarTiles } from '../../common/booklists/collection-row'
import { VarnelFormat } from '../../text/format'
import { VarnelExplorePageText } from '../../text/groups/explore/explore-text'
import { VarnelHomeBooklistText } from '../../text/groups/home/home-booklist-text'
import { VarnelSemantics } from '../../text/semantics'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelAvatar } from '../../ui/covers/varnel-avatar'
import { VarnelCollectionAvatar } from '../../ui/covers/varnel-collection-avatar'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { useBooklistMeta } from './collection-feed-card'
import styles from './discussion-collection-card.module.css'
import { openCollection } from './open-from-explore'

/** A booklist that is talked about, with what is said there now. */
export function DiscussionCollectionCard({ item }: { readonly item: ExploreDiscussionCollection }) {
  const { collection, topics, topicCount } = item
  const { discussion } = useText(VarnelExplorePageText)
  const { subscriberCount } = useText(VarnelHomeBooklistText)
  const { collectionId, title, books, avatarUrl, subscriberCount: subscribers } = collection
  const meta = [useBooklistMeta()(collection), subscribers > 0 && subscriberCount(subscribers)]
    .filter(Boolean)
    .join(' · ')
  const hasMore = topics.length < topicCount
  return (
    <section class={styles.card} data-key={`explore-discover-${collectionId}`}>
      <VarnelPressable
        class={styles.head}
        onTap={() => openCollection(collectionId)}
        aria-label={VarnelSemantics.pair(title, meta)}
      >
        <VarnelCollectionAvatar name={title} tiles={avatarTiles(books)} imageUrl={avatarUrl} size={56} />
        <span class={styles.names}>
          <span class={styles.title} dir="auto">
            {title}
          </span>
          <span class={styles.meta}>{meta}</span>
        </span>
        <VarnelIcon name="chevronRight" size={16} color="var(--text-tertiary)" />
      </VarnelPressable>
      {collection.description.trim() && (
        <p class={styles.description} dir="auto">
          {collection.description.trim()}
        </p>
      )}
      {(topics.length > 0 || hasMore) && (
        <div class={styles.topics}>
          {topics.map((topic) => (
            <TopicRow key={topic.postId} topic={topic} collectionId={collectionId} />
          ))}
          {hasMore && (
            <VarnelPressable class={styles.topic} onTap={() => openCollection(collectionId, { openDiscussion: true })}>
              <span class={styles.all}>{discussion.allTopics(topicCount)}</span>
              <VarnelIcon name="chevronRight" size={16} color="var(--text-tertiary)" />
            </VarnelPressable>
          )}
        </div>
      )}
    </section>
  )
}

interface TopicRowProps {
  readonly topic: ExploreDiscussionTopic
  readonly collectionId: string
}

function TopicRow({ topic, collectionId }: TopicRowProps) {
  const { discussion } = useText(VarnelExplorePageText)
  const { postId, body, replyCount, participants, lastRepliedAt } = topic
  const replies = [
    replyCount > 0 ? discussion.topicReplies(replyCount) : discussion.topicNoReplies,
    replyCount > 0 && lastRepliedAt && VarnelFormat.relativeTime(lastRepliedAt),
  ]
    .filter(Boolean)
    .join(' · ')
  return (
    <VarnelPressable
      class={styles.topic}
      onTap={() => openCollection(collectionId, { discussionId: postId })}
      aria-label={VarnelSemantics.pair(body, replies)}
    >
      <span class={styles.said}>
        <span class={styles.body} dir="auto">
          {body}
        </span>
        <span class={styles.replies} data-quiet={replyCount === 0}>
          {participants.length > 0 && (
            <span class={styles.faces}>
              {participants.slice(0, 3).map(({ displayName, avatarUrl }, place) => (
                <span key={place} class={styles.face}>
                  <VarnelAvatar name={displayName} imageUrl={avatarUrl} size={18} />
                </span>
              ))}
            </span>
          )}
          {replies}
        </span>
      </span>
      <VarnelIcon name="chevronRight" size={16} color="var(--text-tertiary)" />
    </VarnelPressable>
  )
}
