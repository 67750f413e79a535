import type { ComponentChildren } from 'preact'
import { VarnelFormat } from '../../text/format'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { VarnelLanguageChip } from '../../ui/language/varnel-language-chip'
import { LikeControl } from './comment-parts'
import styles from './varnel-discussion-post-row.module.css'

interface VarnelDiscussionPostRowProps {
  readonly title?: string | null
  readonly body: string
  readonly authorName: string
  readonly sourceLocale?: string | null
  readonly createdAt: Date | null
  /** What is talked about, such as a booklist. */
  readonly contextTitle?: string
  readonly onContextTap?: () => void
  /** Beside it, such as how much is going on. */
  readonly meta?: string
  /** Left out where there is no translation to switch off. */
  readonly showingSource?: boolean
  readonly onToggleSource?: () => void
  readonly replyCount: number
  readonly likeCount: number
  readonly liked: boolean
  readonly onLike?: () => void
  /** Such as the place in a ranking. */
  readonly leading?: ComponentChildren
  readonly onTap: () => void
  readonly 'data-key'?: string
}

/** A post of a discussion in a list, away from its thread. */
export function VarnelDiscussionPostRow(props: VarnelDiscussionPostRowProps) {
  const { title, body, contextTitle, onContextTap, meta, showingSource, onToggleSource } = props
  const text = useText(VarnelCommentItemText)
  return (
    <article class={styles.row} data-key={props['data-key']}>
      {props.leading}
      <div class={styles.words}>
        <VarnelPressable class={styles.said} pressedScale={0.99} onTap={props.onTap}>
          {title && (
            <span class={styles.title} dir="auto">
              {title}
            </span>
          )}
          {body && (
            <span class={title ? styles.body : `${styles.body} ${styles.alone}`} dir="auto">
              {body}
            </span>
          )}
        </VarnelPressable>
        {(contextTitle || meta) && (
          <p class={styles.context}>
            {contextTitle && (
              <VarnelPressable class={styles.contextTitle} roomy onTap={onContextTap}>
                {contextTitle}
              </VarnelPressable>
            )}
            {meta && <span class={styles.meta}>{meta}</span>}
          </p>
        )}
        <Footer {...props} />
        {showingSource !== undefined && (
          <VarnelPressable class={styles.source} roomy onTap={onToggleSource}>
            {showingSource ? text.showTranslation : text.showOriginal}
          </VarnelPressable>
        )}
      </div>
    </article>
  )
}

function Footer({ authorName, sourceLocale, createdAt, replyCount, ...like }: VarnelDiscussionPostRowProps) {
  const language = VarnelSupportedLanguage.fromLocale(sourceLocale)
  return (
    <footer class={styles.footer}>
      <span class={styles.writer}>
        {authorName && <span class={styles.name}>{authorName}</span>}
        {language && <VarnelLanguageChip language={language} />}
        {createdAt && <time>{VarnelFormat.relativeTime(createdAt)}</time>}
      </span>
      <span class={styles.counter}>
        <VarnelIcon name="comment" size={16} color="currentColor" />
        {replyCount > 0 && VarnelFormat.count(replyCount)}
      </span>
      <LikeControl {...like} authorName={authorName} createdAt={createdAt} />
    </footer>
  )
}
