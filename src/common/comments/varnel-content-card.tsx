import type { ComponentChildren } from 'preact'
import { VarnelFormat } from '../../text/format'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelAvatar } from '../../ui/covers/varnel-avatar'
import { VarnelRating } from '../../ui/covers/varnel-rating'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { LikeControl } from './comment-parts'
import styles from './varnel-content-card.module.css'

interface VarnelContentCardProps {
  /** Empty where everybody knows who wrote it, as on the reader's own pages. */
  readonly authorName: string
  readonly avatarUrl?: string | null
  readonly createdAt?: Date | null
  /** Stars of a review, from 1 to 5. */
  readonly rating?: number
  readonly body: string
  /** What it was written about: a small picture of it, and its name. */
  readonly cover: ComponentChildren
  readonly targetTitle: string
  readonly targetSubtitle?: string | null
  /** Counts that are left out are not known. */
  readonly likeCount?: number
  readonly replyCount?: number
  readonly liked?: boolean
  readonly isLikePending?: boolean
  readonly onLike?: () => void
  readonly footnote?: string
  readonly onTap?: () => void
  readonly 'data-key'?: string
}

/** Something that somebody wrote, in a list away from its place, with what it is about. */
export function VarnelContentCard(props: VarnelContentCardProps) {
  const { authorName, body, cover, targetTitle, targetSubtitle, onTap } = props
  return (
    <article class={styles.card} data-key={props['data-key']}>
      <VarnelPressable
        class={styles.content}
        pressedScale={0.99}
        onTap={onTap}
        aria-label={[authorName, body, targetTitle].filter(Boolean).join(' ')}
      >
        {authorName && <Author {...props} />}
        <span class={styles.body} dir="auto">
          {body}
        </span>
        <span class={styles.target}>
          {cover}
          <span class={styles.names}>
            <span class={styles.title} dir="auto">
              {targetTitle}
            </span>
            {targetSubtitle && <span class={styles.quiet}>{targetSubtitle}</span>}
          </span>
        </span>
      </VarnelPressable>
      <Counts {...props} />
    </article>
  )
}

const Author = ({ authorName, avatarUrl, createdAt, rating }: VarnelContentCardProps) => (
  <span class={styles.author}>
    <VarnelAvatar name={authorName} imageUrl={avatarUrl} size={32} />
    <span class={styles.names}>
      <span class={styles.name}>{authorName}</span>
      {(rating || createdAt) && (
        <span class={styles.quiet}>
          {rating ? <VarnelRating value={rating} max={5} size={10} spacing={2} /> : null}
          {createdAt && VarnelFormat.relativeTime(createdAt)}
        </span>
      )}
    </span>
  </span>
)

function Counts({ likeCount, replyCount, footnote, ...like }: VarnelContentCardProps) {
  if (likeCount === undefined && replyCount === undefined) return null
  return (
    <footer class={styles.counts}>
      {replyCount !== undefined && (
        <span class={styles.count}>
          <VarnelIcon name="comment" size={16} color="currentColor" />
          {VarnelFormat.count(replyCount)}
        </span>
      )}
      {likeCount !== undefined && like.onLike && <LikeControl {...like} createdAt={null} likeCount={likeCount} />}
      {likeCount !== undefined && !like.onLike && (
        <span class={styles.count}>
          <VarnelIcon name="heart" size={16} color="currentColor" state={like.liked ? 'active' : 'defaultState'} />
          {VarnelFormat.count(likeCount)}
        </span>
      )}
      {footnote && <span class={styles.footnote}>{footnote}</span>}
    </footer>
  )
}
