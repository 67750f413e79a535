import { VarnelFormat } from '../../text/format'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelSelectableText } from '../../ui/input/varnel-selectable-text'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { VarnelLanguageChip } from '../../ui/language/varnel-language-chip'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { Author, type CommentContent, LikeControl, RoleBadge, useOtherActions, useTimeLabel } from './comment-parts'
import styles from './varnel-comment-post.module.css'

/** From here on a post is hot. */
const manyReplies = 30

export interface VarnelCommentPostProps extends CommentContent {
  readonly title?: string | null
  /** Such as that the post is pinned. */
  readonly pinLabel?: string | null
  /** For a preview, whose title is cut as well. */
  readonly maxBodyLines?: number
}

/** A post of a discussion: it begins with what is said, and tells who said it below. */
export function VarnelCommentPost(props: VarnelCommentPostProps) {
  const { title, body, pinLabel, notice, maxBodyLines } = props
  const { showingSource, onToggleSource } = props
  const text = useText(VarnelCommentItemText)
  const language = VarnelSupportedLanguage.fromLocale(props.sourceLocale)
  const canSwitch = showingSource !== undefined && onToggleSource !== undefined
  const languageName = language && VarnelSupportedLanguage.label(language)
  const switchLabel = showingSource ? text.showTranslation : text.showOriginal
  return (
    <article class={styles.post} data-key={props['data-key']}>
      {pinLabel && <RoleBadge text={pinLabel} color="var(--accent-strong)" />}
      {title && (
        <h3 class={styles.title} dir="auto" style={{ '--lines': maxBodyLines === undefined ? 'none' : 2 }}>
          {title}
        </h3>
      )}
      {body &&
        (maxBodyLines === undefined ? (
          <VarnelSelectableText class={styles.body} onTap={canSwitch ? onToggleSource : undefined}>
            <p
              dir="auto"
              lang={showingSource === false ? undefined : (props.sourceLocale ?? undefined)}
              title={canSwitch ? switchLabel : undefined}
            >
              {body}
            </p>
          </VarnelSelectableText>
        ) : (
          <p class={styles.preview} dir="auto" style={{ '--lines': maxBodyLines }}>
            {body}
          </p>
        ))}
      {canSwitch && <p class={styles.note}>{text.sourceNote(languageName, showingSource)}</p>}
      {notice && <p class={styles.note}>{notice}</p>}
      <Footer {...props} language={language} />
    </article>
  )
}

function Footer({
  language,
  ...props
}: VarnelCommentPostProps & { readonly language: VarnelSupportedLanguage | null }) {
  const { authorName, badge } = props
  const time = useTimeLabel(props)
  return (
    <footer class={styles.footer}>
      <div class={styles.writer}>
        <Author {...props} size={18} />
        <span class={styles.name}>{authorName}</span>
        {badge && <span>{badge}</span>}
        {language && <VarnelLanguageChip language={language} />}
        {time && <time>{time}</time>}
      </div>
      <Replies {...props} />
      <LikeControl {...props} />
      <More {...props} />
    </footer>
  )
}

function Replies({ replyCount = 0, onReply }: VarnelCommentPostProps) {
  const text = useText(VarnelCommentItemText)
  if (!onReply && replyCount < 1) return null
  const isHot = replyCount >= manyReplies
  const counter = (
    <>
      <VarnelIcon
        name={isHot ? 'flame' : 'comment'}
        state={isHot ? 'active' : 'defaultState'}
        size={16}
        color="currentColor"
      />
      {replyCount > 0 && VarnelFormat.count(replyCount)}
    </>
  )
  const look = isHot ? `${styles.counter} ${styles.hot}` : styles.counter
  if (!onReply) return <span class={look}>{counter}</span>
  return (
    <VarnelPressable
      class={look}
      roomy
      onTap={onReply}
      aria-label={`${text.reply} ${replyCount}`}
      data-key="post-replies"
    >
      {counter}
    </VarnelPressable>
  )
}

function More(props: VarnelCommentPostProps) {
  const text = useText(VarnelCommentItemText)
  const actions = useOtherActions(props)
  if (actions.length === 0) return null
  const choose = async () => {
    const options = actions.map(({ label, run }) => ({ label, value: run }))
    const run = await VarnelSheet.options({ title: text.moreActions, options, selected: null })
    run?.()
  }
  return (
    <VarnelPressable
      class={styles.counter}
      roomy
      onTap={() => void choose()}
      aria-label={text.moreActions}
      data-key="post-more"
    >
      <VarnelIcon name="more" size={16} color="currentColor" />
    </VarnelPressable>
  )
}
