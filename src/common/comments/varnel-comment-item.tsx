import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelRating } from '../../ui/covers/varnel-rating'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelSelectableText } from '../../ui/input/varnel-selectable-text'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { VarnelLanguageChip } from '../../ui/language/varnel-language-chip'
import { Author, type CommentContent, LikeControl, RoleBadge, useOtherActions, useTimeLabel } from './comment-parts'
import styles from './varnel-comment-item.module.css'

export interface VarnelCommentItemProps extends CommentContent {
  /** Stars of a review, from 1 to 5. */
  readonly rating?: number
  /** Whom a reply answers, when that isn't the author of the first comment. */
  readonly replyToName?: string | null
  /** The reader's own replies that others don't see yet. */
  readonly pendingReplyCount?: number
  readonly onOpenReplies?: () => void
  /** What others made of it, in words, where nobody can answer or like it. */
  readonly echo?: string
}

/** One comment, review or reply in a thread. It shows what it is given and decides nothing. */
export function VarnelCommentItem(props: VarnelCommentItemProps) {
  const text = useText(VarnelCommentItemText)
  const { authorName, body, badge, notice, rating, replyToName } = props
  const language = VarnelSupportedLanguage.fromLocale(props.sourceLocale)
  return (
    <article class={styles.comment} aria-label={authorName} data-key={props['data-key']}>
      <Author {...props} size={36} />
      <div class={styles.column}>
        <div class={styles.head}>
          <span class={styles.name}>{authorName}</span>
          {badge && <RoleBadge text={badge} />}
          {replyToName && (
            <span class={styles.answered}>
              {text.replyConnector} <bdi>{replyToName}</bdi>
            </span>
          )}
          {language && <VarnelLanguageChip language={language} />}
          {rating !== undefined && rating > 0 && <VarnelRating value={rating} max={5} size={10} spacing={2} />}
        </div>
        <VarnelSelectableText class={styles.body}>
          <p dir="auto" lang={props.showingSource === false ? undefined : (props.sourceLocale ?? undefined)}>
            {body}
          </p>
        </VarnelSelectableText>
        {notice && <p class={styles.notice}>{notice}</p>}
        <RepliesBar {...props} />
        <Footer {...props} />
      </div>
    </article>
  )
}

function RepliesBar({ replyCount = 0, pendingReplyCount = 0, onOpenReplies }: VarnelCommentItemProps) {
  const text = useText(VarnelCommentItemText)
  if (!onOpenReplies || replyCount + pendingReplyCount < 1) return null
  return (
    <VarnelPressable class={styles.replies} pressedScale={0.99} onTap={onOpenReplies} data-key="comment-replies">
      <span class={styles.repliesText}>{replyCount < 1 ? text.pendingRepliesBar : text.replyBar(replyCount)}</span>
      <VarnelIcon name="chevronRight" size={14} color="currentColor" />
    </VarnelPressable>
  )
}

function Footer(props: VarnelCommentItemProps) {
  const text = useText(VarnelCommentItemText)
  const time = useTimeLabel(props)
  const others = useOtherActions(props)
  const { showingSource, onToggleSource, onReply } = props
  const actions = [
    ...(showingSource !== undefined && onToggleSource
      ? [{ label: showingSource ? text.showTranslation : text.showOriginal, run: onToggleSource }]
      : []),
    ...(onReply ? [{ label: text.reply, run: onReply }] : []),
    ...others,
  ]
  return (
    <footer class={styles.footer}>
      {time && <time>{time}</time>}
      {actions.map(({ label, run }) => (
        <VarnelPressable key={label} class={styles.action} roomy onTap={run}>
          {label}
        </VarnelPressable>
      ))}
      <span class={styles.like}>
        {props.echo}
        <LikeControl {...props} />
      </span>
    </footer>
  )
}
