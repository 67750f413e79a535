import type { ComponentProps } from 'preact'
import { avatarTiles, type VarnelBooklistCover } from '../../../common/booklists/collection-row'
import { VarnelContentCard } from '../../../common/comments/varnel-content-card'
import { VarnelCommentItemText } from '../../../text/groups/components/comment-item-text'
import { VarnelRecentlyViewedPageText } from '../../../text/groups/profile/recently-viewed-text'
import { useText } from '../../../text/use-text'
import { VarnelCollectionAvatar } from '../../../ui/covers/varnel-collection-avatar'

interface Booklist {
  readonly collectionTitle: string
  readonly collectionAvatarUrl: string | null
  readonly collectionCovers: readonly VarnelBooklistCover[]
  readonly curator: string
}

type CardProps = Omit<ComponentProps<typeof VarnelContentCard>, 'cover' | 'targetTitle' | 'targetSubtitle'>

/** A post, and the booklist in whose discussion it stands. */
export function DiscussionCard({ booklist, authorName, ...card }: CardProps & { readonly booklist: Booklist }) {
  const text = useText(VarnelRecentlyViewedPageText)
  const { displayName } = useText(VarnelCommentItemText)
  const { collectionTitle, collectionAvatarUrl, collectionCovers, curator } = booklist
  return (
    <VarnelContentCard
      {...card}
      authorName={displayName(authorName)}
      cover={
        <VarnelCollectionAvatar
          name={collectionTitle}
          tiles={avatarTiles(collectionCovers)}
          imageUrl={collectionAvatarUrl}
          size={32}
        />
      }
      targetTitle={collectionTitle}
      targetSubtitle={curator ? text.discussionBoardOf({ curator }) : text.discussionBoard}
    />
  )
}
