import { VarnelFormat } from '../../text/format'
import { SafetyText } from '../../text/groups/account/safety-text'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { VarnelUserHomePageText } from '../../text/groups/users/user-home-text'
import { textNow, useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelAvatar } from '../../ui/covers/varnel-avatar'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { BookshelfHeart } from '../works/bookshelf-heart'
import styles from './comment-parts.module.css'

/** What every comment shows, wherever it stands. An action that is left out can't be taken. */
export interface CommentContent {
  /** As it is shown: who has no name is called something else. */
  readonly authorName: string
  readonly avatarUrl?: string | null
  readonly onAuthorTap?: () => void
  readonly body: string
  /** The language that it was written in. */
  readonly sourceLocale?: string | null
  readonly createdAt: Date | null
  readonly edited?: boolean
  /** Behind the name: who that is, or how the comment stands. */
  readonly badge?: string | null
  readonly notice?: string | null
  readonly likeCount?: number
  readonly liked?: boolean
  readonly isLikePending?: boolean
  readonly onLike?: () => void
  readonly onReply?: () => void
  readonly onReport?: () => void
  readonly onEdit?: () => void
  readonly onDelete?: () => void
  readonly replyCount?: number
  /** For a translation: whether the author's own words show instead. */
  readonly showingSource?: boolean
  readonly onToggleSource?: () => void
  readonly 'data-key'?: string
}

export function Author({ authorName, avatarUrl, onAuthorTap, size }: CommentContent & { readonly size: number }) {
  const text = useText(VarnelUserHomePageText)
  const face = <VarnelAvatar name={authorName} imageUrl={avatarUrl} size={size} />
  if (!onAuthorTap) return face
  return (
    <VarnelPressable
      class={styles.author}
      roomy
      onTap={onAuthorTap}
      aria-label={text.openSemanticLabel({ name: authorName })}
    >
      {face}
    </VarnelPressable>
  )
}

export const RoleBadge = ({ text, color }: { readonly text: string; readonly color?: string }) => (
  <span class={styles.badge} style={{ color }}>
    {text}
  </span>
)

/** When it was written, and whether it was changed since; null when neither is known. */
export function useTimeLabel({ createdAt, edited }: Pick<CommentContent, 'createdAt' | 'edited'>): string | null {
  const text = useText(VarnelCommentItemText)
  if (!createdAt) return edited ? text.edited : null
  const time = VarnelFormat.relativeTime(createdAt)
  return edited ? text.timeEdited({ time }) : time
}

export function LikeControl({ likeCount = 0, liked = false, isLikePending = false, onLike }: CommentContent) {
  const text = useText(VarnelCommentItemText)
  if (!onLike) return null
  return (
    <VarnelPressable
      class={styles.like}
      roomy
      onTap={isLikePending ? () => {} : onLike}
      aria-pressed={liked}
      aria-disabled={isLikePending || undefined}
      aria-label={text.likeSemanticLabel({ count: likeCount })}
      data-key="comment-like"
    >
      <BookshelfHeart active={liked} size={16} color={liked ? 'var(--accent)' : 'currentColor'} />
      {likeCount > 0 && <span>{VarnelFormat.count(likeCount)}</span>}
    </VarnelPressable>
  )
}

interface NamedAction {
  readonly label: string
  readonly run: () => void
}

/** What can be done with a comment besides reading and answering it. */
export function useOtherActions({ onReport, onEdit, onDelete }: CommentContent): readonly NamedAction[] {
  const text = useText(VarnelCommentItemText)
  const { report } = useText(SafetyText)
  return [
    { label: report, run: onReport },
    { label: text.edit, run: onEdit },
    { label: text.delete, run: onDelete },
  ].flatMap(({ label, run }) => (run ? { label, run } : []))
}

/** Asked before anything that somebody has written is deleted. */
export async function confirmDeleteComment(): Promise<boolean> {
  const text = textNow(VarnelCommentItemText)
  const agreed = await VarnelSheet.confirm({
    title: text.deleteConfirmTitle,
    message: text.deleteConfirmMessage,
    confirmLabel: text.delete,
    cancelLabel: text.deleteCancel,
    danger: true,
  })
  return agreed === true
}
