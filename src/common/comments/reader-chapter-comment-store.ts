import { signal } from '@preact/signals'
import { readerParagraphCommentApi } from '../../api/comments/reader-paragraph-comment-api'
import { find } from '../../core/registry'
import type { PageController } from '../../navigation/page-controller'
import {
  type ChapterCommentSource,
  type ReaderParagraphCommentTarget,
  workChapterComments,
} from './chapter-comment-source'
import { lifeWithin } from './listed-comments'
import { ReaderParagraphCommentSession } from './reader-paragraph-comment-session'

/** What a page does about its chapters when readers comment on them. */
interface ChapterCommentEvents {
  /** The text on this device is older than the server's. */
  readonly onChapterStale?: (chapterId: string) => void
  /** What is kept of the chapter tells an old count or wording. */
  readonly onForgetChapter?: (chapterId: string) => void
  /** A paragraph has another number of comments than its chapter's text came with. */
  readonly onCounted?: (paragraph: ReaderParagraphCommentTarget, count: number) => void
}

/** The chapter as the server sends it. */
interface CommentedChapter {
  readonly chapterId: string
  readonly workId: string
  readonly sourceVersion: number | null
}

interface OpenSession {
  readonly session: ReaderParagraphCommentSession
  readonly close: () => void
}

/**
 * The comments on the chapters that one page shows: one session for each chapter's end, and one for each
 * paragraph that was opened. The page's controller makes it and hands it down; it ends with the page.
 */
export class ReaderChapterCommentStore {
  private readonly chapters = new Map<string, OpenSession>()
  private readonly paragraphs = new Map<string, OpenSession>()
  /** What is known here since the chapters' texts came. */
  private readonly counts = signal<ReadonlyMap<string, number>>(new Map())

  constructor(
    private readonly owner: PageController,
    private readonly events: ChapterCommentEvents = {},
    private readonly source: ChapterCommentSource = workChapterComments(find(readerParagraphCommentApi)),
  ) {}

  /** How many comments a paragraph has, for its bubble. */
  countOf = (paragraphId: string, knownCount: number): number => this.counts.value.get(paragraphId) ?? knownCount

  /** The comments on a whole chapter; they are loaded once. */
  of({ chapterId, workId, sourceVersion }: CommentedChapter): ReaderParagraphCommentSession {
    const known = this.chapters.get(chapterId)
    if (known) return known.session
    const target = { workId, chapterId, paragraphId: '', paragraphIndex: 0, paragraphBody: '', knownCount: 0 }
    const opened = this.open({ ...target, sourceVersion })
    this.chapters.set(chapterId, opened)
    return opened.session
  }

  /** The comments on a paragraph. Opened again, they show as they were left while they are asked for anew. */
  ofParagraph(target: ReaderParagraphCommentTarget): ReaderParagraphCommentSession {
    const known = this.paragraphs.get(target.paragraphId)
    // The server takes no comments on a text that has changed since.
    if (known?.session.target.sourceVersion === target.sourceVersion) {
      known.session.load()
      return known.session
    }
    known?.close()
    const opened = this.open(target)
    this.paragraphs.set(target.paragraphId, opened)
    return opened.session
  }

  /** Lets go of the chapters that the page no longer holds. */
  retain(chapterIds: ReadonlySet<string>): void {
    for (const sessions of [this.chapters, this.paragraphs]) {
      for (const [id, { session, close }] of sessions) {
        if (chapterIds.has(session.target.chapterId)) continue
        close()
        sessions.delete(id)
      }
    }
  }

  /** What is kept of the chapter has the old count, unless that was near enough. */
  setCount(target: ReaderParagraphCommentTarget, count: number, isKeptWrong = true): void {
    this.counts.value = new Map(this.counts.peek()).set(target.paragraphId, count)
    if (isKeptWrong) this.forgetChapter(target.chapterId)
    this.events.onCounted?.(target, count)
  }

  forgetChapter = (chapterId: string): void => this.events.onForgetChapter?.(chapterId)
  tellStale = (chapterId: string): void => this.events.onChapterStale?.(chapterId)

  private open(target: ReaderParagraphCommentTarget): OpenSession {
    const life = lifeWithin(this.owner)
    return { session: new ReaderParagraphCommentSession(life, this.source, target, this), close: () => life.close() }
  }
}
