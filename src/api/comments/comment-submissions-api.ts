import type { Read } from '../../core/latest'
import { list } from '../../core/model'
import { ApiClient } from '../../net/api-client'
import { ReaderCommentSubmission } from './comment'

interface SubmissionTarget {
  readonly targetType: 'paragraph_comment' | 'chapter_comment' | 'work_comment' | 'collection_discussion_post'
  readonly workId?: string
  readonly chapterId?: string
  readonly collectionId?: string
}

const readItems = list('items', ReaderCommentSubmission)

/** Base of the areas where readers write under others' texts. */
export abstract class CommentSubmissionsApi extends ApiClient {
  /** The reader's own words that nobody else sees yet; a guest has none. */
  commentSubmissions = (target: SubmissionTarget): Read<readonly ReaderCommentSubmission[]> => {
    const { targetType, workId, chapterId, collectionId } = target
    const read = this.read('/api/v1/reader/comment-submissions', readItems, {
      queryParameters: {
        target_type: targetType,
        work_id: workId,
        chapter_id: chapterId,
        collection_id: collectionId,
        limit: 100,
      },
    })
    return { ...read, ask: async (isCurrent) => (this.http.hasSession ? read.ask(isCurrent) : []) }
  }
}

/** What a new reply carries: who is answered only when that isn't the comment itself. */
export const commentReplyBody = (body: string, replyToReplyId?: string | null) => ({
  body,
  ...(replyToReplyId ? { reply_to_reply_id: replyToReplyId } : {}),
})
