import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import type { ReaderParagraphComment } from '../../../api/comments/comment'
import { CoinTipButton } from '../../../common/coins/coin-tip-button'
import type { TippableWorks } from '../../../common/coins/tippable-works'
import type { ReaderParagraphCommentSession } from '../../../common/comments/reader-paragraph-comment-session'
import { VarnelFormat } from '../../../text/format'
import { VarnelCommentItemText } from '../../../text/groups/components/comment-item-text'
import { VarnelReaderAnnotationText } from '../../../text/groups/reader/annotation-text'
import { VarnelReaderChapterEndText } from '../../../text/groups/reader/chapter-end-text'
import { VarnelReaderPageText } from '../../../text/groups/reader/page-text'
import { VarnelReaderText } from '../../../text/groups/reader/reader-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelAvatar } from '../../../ui/covers/varnel-avatar'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { VarnelSupportedLanguage } from '../../../ui/language/supported-language'
import { VarnelLanguageChip } from '../../../ui/language/varnel-language-chip'
import { VarnelQuoteCard } from '../../../ui/layout/varnel-quote-card'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../../ui/sheets/varnel-sheet-header'
import { ChapterRule } from '../../engine/page/chapter-end-mark'
import styles from './chapter-end.module.css'
import { fitChapterEnd } from './fit-chapter-end'

interface ReaderChapterEndProps {
  readonly title: string
  /** The comments on the whole chapter. */
  readonly session: ReaderParagraphCommentSession
  readonly onComments: (options?: { readonly focusInput: boolean }) => void
  readonly hasNext: boolean
  /** What the last page has left for it, in pixels; infinite in a scroll. */
  readonly room: number
  readonly authorNote?: string
  /** For a chapter that has endnotes. */
  readonly onEndnotes?: () => void
  /** Without them nobody can tip here. */
  readonly tips?: TippableWorks
}

const mostComments = 3

/** Below a chapter's last words: its author's note and what readers say, as far as the page has room. */
export function ReaderChapterEnd({ session, onComments, room, onEndnotes, tips, ...props }: ReaderChapterEndProps) {
  const text = useText(VarnelReaderChapterEndText)
  const { chapterFinished } = useText(VarnelReaderPageText)
  const notes = useText(VarnelReaderAnnotationText)
  const root = useRef<HTMLDivElement>(null)
  const count = session.commentCount.value
  const featured = session.featured.value.slice(0, mostComments)
  const note = props.authorNote?.trim()
  // Read here, since its button takes room from the others when it comes.
  const canTip = tips !== undefined && tips.works.value.length > 0
  const isPaged = Number.isFinite(room)
  const openComments = () => onComments()
  // Whatever has come or gone, all of it competes for the room again.
  useLayoutEffect(() => {
    if (isPaged) fitChapterEnd(root.current!, room, count)
  })
  const button = { variant: 'plain', size: 'small', surface: { foreground: 'var(--reader-text-secondary)' } } as const
  return (
    <div ref={root} class={styles.end} data-key="reader-chapter-end">
      <div class={styles.bar} data-part="bar">
        <div class={styles.finished}>
          <ChapterRule />
          {onEndnotes ? (
            <VarnelPressable class={styles.label} roomy onTap={onEndnotes} data-key="reader-chapter-endnotes">
              {notes.endnotes}
            </VarnelPressable>
          ) : (
            <span class={styles.label}>{chapterFinished}</span>
          )}
        </div>
        <div class={styles.actions}>
          {note && isPaged && (
            <span data-part="note-button">
              <VarnelButton {...button} label={text.authorNote} onPressed={() => openAuthorNote(note)} />
            </span>
          )}
          {canTip && (
            <CoinTipButton
              tips={tips}
              source={{ kind: 'chapterEnd', name: props.title }}
              size="small"
              surface={button.surface}
              data-key="chapter-end-tip-action"
            />
          )}
          {count > 0 && (
            <VarnelButton
              {...button}
              label={`${text.comments} ${VarnelFormat.count(count)}`}
              onPressed={openComments}
              data-key="chapter-end-comments-action"
            />
          )}
          <VarnelButton
            {...button}
            label={text.writeComment}
            trailingIcon="chevronRight"
            surface={{ foreground: 'var(--accent-ink)' }}
            onPressed={() => onComments({ focusInput: true })}
            data-key="chapter-end-write-action"
          />
        </div>
      </div>
      {note && (
        <VarnelPressable
          class={`${styles.card} ${styles.note}`}
          onTap={isPaged ? () => openAuthorNote(note) : undefined}
          data-part="note"
          data-key="chapter-end-author-note-card"
        >
          <b class={styles.noteTitle}>{text.authorNote}</b>
          <span class={isPaged ? `${styles.noteText} ${styles.twoLines}` : styles.noteText} dir="auto">
            {note}
          </span>
        </VarnelPressable>
      )}
      <Comments
        session={session}
        onComments={onComments}
        featured={featured}
        isLoading={session.comments.isLoading.value}
        hasFailed={session.comments.failure.value !== null}
      />
      {featured.length > 0 && count > (isPaged ? 0 : featured.length) && (
        <div class={styles.all} data-part="all">
          <VarnelButton
            {...button}
            label={text.viewAll({ count })}
            trailingIcon="chevronRight"
            onPressed={openComments}
          />
        </div>
      )}
      {!isPaged && <p class={styles.hint}>{props.hasNext ? text.nextChapter : text.lastChapter}</p>}
    </div>
  )
}

interface CommentsProps extends Pick<ReaderChapterEndProps, 'session' | 'onComments'> {
  readonly featured: readonly ReaderParagraphComment[]
  readonly isLoading: boolean
  readonly hasFailed: boolean
}

/** Reads no signal: what changes here has to be fitted into the page by the whole. */
function Comments({ session, onComments, featured, isLoading, hasFailed }: CommentsProps) {
  const text = useText(VarnelReaderChapterEndText)
  const { retry } = useText(VarnelReaderText)
  if (featured.length > 0) {
    return featured.map((comment) => (
      <FeaturedComment key={comment.commentId} comment={comment} onTap={() => onComments()} />
    ))
  }
  if (isLoading) {
    return (
      <div class={`${styles.card} ${styles.coming}`} data-part="comment" aria-hidden="true">
        <i />
        <i />
      </div>
    )
  }
  if (hasFailed) {
    return (
      <div class={`${styles.card} ${styles.state}`} data-part="comment">
        <span>{text.commentsFailed}</span>
        <VarnelButton
          label={retry}
          variant="plain"
          size="small"
          surface={{ foreground: 'var(--accent-ink)' }}
          onPressed={() => void session.comments.load()}
        />
      </div>
    )
  }
  return (
    <VarnelPressable
      class={`${styles.card} ${styles.state}`}
      onTap={() => onComments({ focusInput: true })}
      data-part="comment"
      data-key="chapter-end-empty-prompt"
    >
      <span>{text.commentsEmpty}</span>
      <VarnelIcon name="chevronRight" size={14} color="currentColor" />
    </VarnelPressable>
  )
}

interface FeaturedCommentProps {
  readonly comment: ReaderParagraphComment
  readonly onTap: () => void
}

function FeaturedComment({ comment, onTap }: FeaturedCommentProps) {
  const { displayName } = useText(VarnelCommentItemText)
  const { commentId, body, liked, likeCount, replyCount } = comment
  const name = displayName(comment.userDisplayName)
  const language = VarnelSupportedLanguage.fromLocale(comment.sourceLocale)
  return (
    <VarnelPressable
      class={styles.card}
      onTap={onTap}
      data-part="comment"
      data-key={`chapter-end-featured-${commentId}`}
    >
      <span class={styles.head}>
        <VarnelAvatar name={name} imageUrl={comment.userAvatarUrl} size={20} />
        <span class={styles.name}>{name}</span>
        {language && <VarnelLanguageChip language={language} />}
        <span class={styles.counts}>
          {replyCount > 0 && <Count icon="paragraphComment">{VarnelFormat.count(replyCount)}</Count>}
          <Count icon="heart" isActive={liked}>
            {likeCount > 0 && VarnelFormat.count(likeCount)}
          </Count>
        </span>
      </span>
      <span class={`${styles.body} ${styles.twoLines}`} dir="auto">
        {body}
      </span>
    </VarnelPressable>
  )
}

interface CountProps {
  readonly icon: 'heart' | 'paragraphComment'
  readonly isActive?: boolean
  readonly children: ComponentChildren
}

const Count = ({ icon, isActive = false, children }: CountProps) => (
  <span class={isActive ? `${styles.count} ${styles.active}` : styles.count}>
    <VarnelIcon name={icon} size={12} color="currentColor" state={isActive ? 'active' : 'defaultState'} />
    {children}
  </span>
)

function openAuthorNote(note: string): void {
  void VarnelSheet.show(() => {
    const text = useText(VarnelReaderChapterEndText)
    return (
      <div class={styles.noteSheet}>
        <VarnelSheetHeader title={text.authorNote} />
        <VarnelQuoteCard quote={note} signature={text.authorSignature} />
      </div>
    )
  })
}
