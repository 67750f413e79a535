import { type ReadonlySignal, signal } from '@preact/signals'
import { useContext } from 'preact/hooks'
import type { ReaderCommentSubmission, ReaderWorkReview } from '../../api/comments/comment'
import { PageController } from '../../navigation/page-controller'
import { VarnelFormat } from '../../text/format'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { VarnelReaderParagraphCommentText } from '../../text/groups/reader/paragraph-comment-text'
import { useText } from '../../text/use-text'
import { useSoon } from '../../ui/layout/use-soon'
import { SheetTitleId } from '../../ui/sheets/sheet-title-id'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { SwipedPanes } from '../../ui/tabs/swiped-panes'
import { VarnelTabs } from '../../ui/tabs/varnel-tabs'
import { tellUnsent } from '../sending/tell-unsent'
import { CommentReplyView } from './comment-reply-view'
import { PlaceComments } from './place-comments'
import type { ReaderParagraphCommentSession } from './reader-paragraph-comment-session'
import styles from './reader-paragraph-comment-sheet.module.css'
import type { ReaderWorkReviewSession } from './reader-work-review-session'
import { WorkReviews } from './work-reviews'

/** The work's reviews beside the comments of a chapter. They are written in a sheet of their own, with stars. */
export interface ReviewsInSheet {
  readonly session: ReaderWorkReviewSession
  readonly onWrite: () => void
  readonly onEdit: (review: ReaderWorkReview) => void
  readonly onEditSubmission: (submission: ReaderCommentSubmission) => void
}

export interface CommentSheetOptions {
  readonly reviews?: ReviewsInSheet
  readonly startsWithReviews?: boolean
  /** For readers who came to write. */
  readonly focusInput?: boolean
  /** The comment or reply that the reader came for. */
  readonly focusedId?: string | null
  /** Takes the sheet away when what it belongs to is gone. */
  readonly closeWhen?: ReadonlySignal<boolean>
}

interface SheetProps {
  readonly controller: CommentSheetController
}

export class CommentSheetController extends PageController {
  readonly isOnReviews = signal(false)
  readonly showsOrphaned = signal(false)
  /** The thread with the reply that the reader came for, until they leave it. */
  private wantedThread: string | null

  constructor(
    readonly comments: ReaderParagraphCommentSession,
    readonly options: CommentSheetOptions,
  ) {
    super()
    this.isOnReviews.value = options.startsWithReviews === true && options.reviews !== undefined
    this.wantedThread = this.replies?.id ?? null
    for (const list of this.lists) list?.resume()
    comments.orphaned?.load()
    this.onClose(() => {
      this.tellUnsent()
      this.closeReplies()
    })
  }

  private get lists() {
    return [this.comments, this.comments.orphaned, this.options.reviews?.session]
  }

  /** The thread that covers the lists, if one is open. */
  get replies() {
    return this.lists.map((list) => list?.replies.value).find((replies) => !!replies) ?? null
  }

  /** In other threads nobody needs to hear that it isn't there. */
  get focusedReplyId(): string | null {
    return this.replies?.id === this.wantedThread ? (this.options.focusedId ?? null) : null
  }

  closeReplies = (): void => {
    this.wantedThread = null
    for (const list of this.lists) list?.closeReplies()
  }

  private tellUnsent(): void {
    const comeBack = () => void ReaderParagraphCommentSheet.show(this.comments, { ...this.options, focusedId: null })
    for (const list of this.lists) {
      if (!list) continue
      tellUnsent(list.sending, comeBack)
      const replies = list.replies.peek()
      if (!replies) continue
      tellUnsent(replies.sending, () => {
        list.reopenReplies()
        comeBack()
      })
    }
  }

  /** Back leads from the replies to the list, and only then out of the sheet. */
  override handleBack(): boolean {
    if (!this.replies) return false
    this.closeReplies()
    return true
  }
}

/**
 * The comments on a paragraph or a chapter, over the page that shows it. The sessions belong to that page. A thread that was
 * opened before shows at once.
 */
export const ReaderParagraphCommentSheet = {
  show: (comments: ReaderParagraphCommentSession, options: CommentSheetOptions = {}): Promise<void> => {
    const controller = new CommentSheetController(comments, options)
    const { closeWhen } = options
    return VarnelSheet.show(() => <CommentSheet controller={controller} />, {
      controller,
      closeWhen,
      height: '82dvh',
      padding: '32px 20px 12px',
    })
  },
}

function CommentSheet({ controller }: SheetProps) {
  const titleId = useContext(SheetTitleId)
  const { reviews } = controller.options
  const { replies } = controller
  const review = replies && reviews?.session.byId(replies.id)
  return (
    <div class={styles.sheet}>
      {/* Stays below the replies as the reader left it. */}
      <div class={styles.lists} inert={replies !== null}>
        <SheetTitleId.Provider value={replies ? undefined : titleId}>
          <Lists controller={controller} />
        </SheetTitleId.Provider>
      </div>
      {replies && (
        <div class={styles.replies}>
          <CommentReplyView
            key={replies.id}
            session={replies}
            onBack={controller.closeReplies}
            onEditFirst={review ? () => reviews?.onEdit(review) : undefined}
            focusedId={controller.focusedReplyId}
          />
        </div>
      )}
    </div>
  )
}

function Lists({ controller }: SheetProps) {
  const { circleNoticeHint } = useText(PersonalLibraryText)
  const { comments, options, isOnReviews } = controller
  const { reviews, focusedId, focusInput } = options
  // Phones open their keyboard only at the tap itself.
  const showsComments = useSoon() || focusInput
  const { paragraphBody } = comments.target
  const isAmongFriends = comments.source.targetType === 'personal_library_comment'
  return (
    <>
      <Header controller={controller} />
      {isAmongFriends && <p class={styles.note}>{circleNoticeHint}</p>}
      {showsComments && paragraphBody && (
        <blockquote class={styles.quote} dir="auto">
          {paragraphBody}
        </blockquote>
      )}
      {showsComments &&
        (reviews ? (
          <SwipedPanes
            inSheet
            index={isOnReviews.value ? 1 : 0}
            onChanged={(index) => {
              isOnReviews.value = index === 1
            }}
          >
            <PlaceComments controller={controller} />
            <WorkReviews reviews={reviews} focusedId={focusedId} />
          </SwipedPanes>
        ) : (
          <PlaceComments controller={controller} />
        ))}
    </>
  )
}

const sorts = ['hot', 'latest'] as const

function Header({ controller }: SheetProps) {
  const titleId = useContext(SheetTitleId)
  const text = useText(VarnelReaderParagraphCommentText)
  const { comments, options, isOnReviews } = controller
  const count = VarnelFormat.count(comments.commentCount.value)
  if (options.reviews) {
    return (
      <div id={titleId}>
        <VarnelTabs
          look="title"
          items={[
            { label: text.tabChapter, trailing: count },
            { label: text.tabReview, trailing: VarnelFormat.count(options.reviews.session.reviewCount.value) },
          ]}
          index={isOnReviews.value ? 1 : 0}
          onChanged={(index) => {
            isOnReviews.value = index === 1
          }}
          data-key="comment-tabs"
        />
      </div>
    )
  }
  if (comments.isChapter) return <VarnelSheetHeader title={text.chapterTitle} trailing={count} />
  return (
    <div class={styles.header}>
      <VarnelSheetHeader title={text.title} trailing={count} />
      <VarnelTabs
        look="plain"
        items={[text.sortHot, text.sortLatest]}
        index={sorts.indexOf(comments.sort.value)}
        onChanged={(index) => void comments.selectSort(sorts[index]!)}
        data-key="comment-sort"
      />
    </div>
  )
}
