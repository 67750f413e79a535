import { computed } from '@preact/signals'
import type { ReaderCommentSubmission } from '../../api/comments/comment'
import { Latest, type Read } from '../../core/latest'
import type { Page } from '../../core/model'
import { presentAccount } from '../../core/present-account'
import { findExisting } from '../../core/registry'
import { SignalSet } from '../../core/signal-set'
import { localStorageService } from '../../core/storage/local-storage-service'
import { PageController } from '../../navigation/page-controller'
import { Failure } from '../../platform/failure'
import { onePage, PagedList } from '../lists/paged-list'
import { findSent } from '../sending/find-sent'
import type { CommentText, WrittenComment } from './written-comment'

export interface ListedCommentsOptions<T> {
  readonly idOf: (comment: T) => string
  /** The whole list, or the page of it that a cursor names. */
  readonly read: (cursor?: string) => Read<readonly T[] | Page<T>>
  readonly isWanted?: (comment: T) => boolean
  /** The reader's own texts that wait to be checked, those of the replies among them. */
  readonly submissions: PagedList<ReaderCommentSubmission>
  /** Waits for `load()`. */
  readonly startsLater?: boolean
}

/** What was there before a text left: the same words again are another one. */
export interface CommentsBefore {
  readonly ids: readonly string[]
  /** In milliseconds. Leaves room for a device whose clock goes wrong. */
  readonly since: number
}

const day = 24 * 60 * 60 * 1000

export const commentsBefore = (ids: readonly string[]): CommentsBefore => ({ ids, since: Date.now() - day })

/** An older one may stand too far down to be among the ids. */
export const isNewSince = ({ ids, since }: CommentsBefore, id: string, createdAt: Date | null): boolean =>
  !ids.includes(id) && (createdAt === null || createdAt.getTime() > since)

export const submissionList = (
  life: PageController,
  read: () => Read<readonly ReaderCommentSubmission[]>,
  startsLater = false,
): PagedList<ReaderCommentSubmission> =>
  new PagedList(
    new Latest(life),
    () => onePage(read()),
    ({ id }) => id,
    { startsLater },
  )

/** Ends with its owner, or before. */
export function lifeWithin(owner: PageController): PageController {
  const life = new PageController()
  if (owner.isClosed) life.close()
  else owner.onClose(() => life.close())
  return life
}

/** The comments that stand under one thing, and those of the reader that others don't see yet. */
export abstract class ListedComments<T extends WrittenComment> {
  readonly comments: PagedList<T>
  readonly submissions: PagedList<ReaderCommentSubmission>
  readonly idOf: (comment: T) => string
  private readonly read: ListedCommentsOptions<T>['read']
  private readonly originals = new SignalSet<string>()
  /** Kept out of the list: a server that lags behind would bring them back. */
  protected readonly deleted = new Set<string>()
  /** How far one of them is looked for; unless said otherwise, as for lists that begin with the newest. */
  protected readonly mostPages?: number
  /** Written here, and perhaps in no list yet. */
  protected readonly written = new Set<string>()

  constructor(
    protected readonly life: PageController,
    { idOf, read, isWanted = () => true, submissions, startsLater }: ListedCommentsOptions<T>,
  ) {
    this.idOf = idOf
    this.read = read
    this.submissions = submissions
    const page = (cursor?: string) =>
      onePage(read(cursor), (comment) => isWanted(comment) && !this.deleted.has(idOf(comment)))
    this.comments = new PagedList(new Latest(life), page, idOf, { startsLater })
  }

  /** The reader's own texts in this list that others don't see yet, the newest first. */
  readonly ownSubmissions = computed(() =>
    this.submissions.items.value.filter((submission) => this.holds(submission) && !this.deleted.has(submission.id)),
  )

  /** Asks for all of it anew: what waited to be checked may stand among the others by now. */
  load = (): void => {
    void this.comments.load()
    void this.submissions.load()
  }

  byId = (id: string): T | null => this.comments.items.value.find((comment) => this.idOf(comment) === id) ?? null

  isOwn({ userId }: WrittenComment): boolean {
    presentAccount()
    return userId !== '' && userId === findExisting(localStorageService)?.userId
  }

  isShowingSource = (id: string): boolean => this.originals.has(id)
  toggleSource = (id: string): void => this.originals.toggle(id)

  /** Whether a text that waits to be checked belongs into this list. */
  protected abstract holds(submission: ReaderCommentSubmission): boolean

  protected change(id: string, change: (comment: T) => T): void {
    this.comments.update(id, change)
  }

  protected showRewritten(id: string, change: (comment: T) => T): void {
    this.originals.delete(id)
    this.change(id, change)
  }

  protected asBefore(): CommentsBefore {
    const listed = [...this.comments.items.peek().map(this.idOf), ...this.submissions.items.peek().map(({ id }) => id)]
    return commentsBefore([...listed, ...this.written])
  }

  /** As the server has it now; null when it isn't there, or too far down. */
  protected readOne = (id: string): Promise<T | null> =>
    findSent(this.read, (comment) => this.idOf(comment) === id, this.mostPages)

  /** A text of the reader's that got no answer, among those that all can see. */
  protected findPublished = (text: CommentText, before: CommentsBefore): Promise<T | null> =>
    findSent(this.read, (comment) => this.isIt(comment, this.idOf(comment), text, before), this.mostPages)

  protected isIt(comment: WrittenComment, id: string, { body }: CommentText, before: CommentsBefore): boolean {
    const isNew = isNewSince(before, id, comment.createdAt)
    return isNew && this.isOwn(comment) && (comment.sourceBody ?? comment.body).trim() === body
  }

  /** The same among those that wait to be checked. */
  protected async findHeld({ body }: CommentText, { ids }: CommentsBefore, isHere = this.holds.bind(this)) {
    if (!(await this.submissions.refresh())) throw new Failure('Nobody knows which texts wait to be checked')
    const isIt = (held: ReaderCommentSubmission) => !ids.includes(held.id) && !held.isEdit && held.body.trim() === body
    return this.submissions.items.peek().find((held) => isIt(held) && isHere(held)) ?? null
  }
}
