import type { ReaderCommentSubmission, ReaderParagraphComment } from '../../api/comments/comment'
import type {
  ReaderParagraphCommentApi,
  ReaderParagraphCommentSort,
} from '../../api/comments/reader-paragraph-comment-api'
import { Behavior } from '../../core/behavior'
import type { Read } from '../../core/latest'
import { find } from '../../core/registry'
import { workCommentCountSession } from '../works/work-comment-counts'
import { type CommentReplySource, chapterCommentSource, paragraphCommentSource } from './comment-reply-source'

/** What is commented on: a paragraph, or a whole chapter, which names no paragraph. */
export interface ReaderParagraphCommentTarget {
  /** Or a book of the reader's own. */
  readonly workId: string
  readonly chapterId: string
  readonly paragraphId: string
  readonly paragraphIndex: number
  readonly paragraphBody: string
  /** How many comments the chapter's text came with. */
  readonly knownCount: number
  /** The version of the text that the reader sees. */
  readonly sourceVersion: number | null
}

/** How the server is asked about the comments on one place. */
export interface PlaceCommentSource {
  /** What can be done with one of them. */
  readonly actions: CommentReplySource
  readonly list: (sort: ReaderParagraphCommentSort) => Read<readonly ReaderParagraphComment[]>
  readonly submissions: () => Read<readonly ReaderCommentSubmission[]>
  readonly create: (body: string) => Promise<ReaderParagraphComment>
}

/** The same for all chapters of one kind of book. */
export interface ChapterCommentSource {
  readonly of: (target: ReaderParagraphCommentTarget) => PlaceCommentSource
  /** On all paragraphs of a chapter, also on those that it no longer has; for books whose text changes. */
  readonly ofAllParagraphs?: (chapter: ReaderParagraphCommentTarget) => Omit<PlaceCommentSource, 'create'>
  /** Others see one comment more on a whole chapter, or one fewer. */
  readonly onChapterCounted?: (workId: string, change: 1 | -1) => void
}

/** Of works. */
export function workChapterComments(api: ReaderParagraphCommentApi): ChapterCommentSource {
  const ofAllParagraphs = ({ workId, chapterId }: ReaderParagraphCommentTarget) => ({
    actions: paragraphCommentSource(api),
    list: () => api.paragraphComments(workId, chapterId, 'latest'),
    submissions: () => api.commentSubmissions({ targetType: 'paragraph_comment', workId, chapterId }),
  })
  return {
    of: (target) => {
      const { workId, chapterId, paragraphId } = target
      const tell = <T>(comment: T, target_type: 'chapter' | 'paragraph', body: string): T => {
        Behavior.track('comment_post', { workId, chapterId, properties: { target_type, chars: [...body].length } })
        return comment
      }
      if (paragraphId !== '') {
        const place = { ...target, anchorStartOffset: 0, anchorEndOffset: 0 }
        return {
          ...ofAllParagraphs(target),
          list: (sort) => api.paragraphComments(workId, chapterId, sort, paragraphId),
          create: async (body) => tell(await api.createComment(place, body), 'paragraph', body),
        }
      }
      return {
        actions: chapterCommentSource(api),
        list: () => api.chapterComments(workId, chapterId),
        submissions: () => api.commentSubmissions({ targetType: 'chapter_comment', workId, chapterId }),
        create: async (body) => tell(await api.createChapterComment(workId, chapterId, body), 'chapter', body),
      }
    },
    ofAllParagraphs,
    onChapterCounted: (workId, change) => {
      const counts = find(workCommentCountSession)
      if (change > 0) counts.increment(workId)
      else counts.decrement(workId)
    },
  }
}
