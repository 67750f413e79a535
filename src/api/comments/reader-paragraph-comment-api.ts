/*
 * Reads, writes, likes and deletes comments on a paragraph or a whole chapter, and their replies.
 * The two kinds have separate paths but share the models for comments and replies, so their
 * methods come in pairs and the caller must pick the one that fits the comment. Reads go out with
 * the optional token, and new replies of both kinds get their body from `commentReplyBody`.
 */
import { type Read, readAs } from '../../core/latest'
import { find, service } from '../../core/registry'
import { baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { httpUtil } from '../../net/http-util'
import { ReaderCommentReply, ReaderParagraphComment } from './comment'
import { CommentSubmissionsApi, commentReplyBody } from './comment-submissions-api'

export type ReaderParagraphCommentSort = 'hot' | 'latest'

/** Where in a chapter a comment is made. Both offsets are 0 for a whole paragraph. */
export interface CommentedPlace {
  readonly workId: string
  readonly chapterId: string
  readonly paragraphId: string
  readonly paragraphIndex: number
  /**
   * With `anchorEndOffset`, marks the commented part of the paragraph; both are sent even when
   * they are 0.
   */
  readonly anchorStartOffset: number
  readonly anchorEndOffset: number
  /**
   * The version of the text that the place was taken from, if known; null is passed on as
   * undefined.
   */
  readonly sourceVersion?: number | null
}

const open = { authMode: 'optionalToken' } as const

/** Comments on the chapters of works: on a paragraph or on the whole chapter, with their replies. */
export class ReaderParagraphCommentApi extends CommentSubmissionsApi {
  /**
   * Adds the codes about text that changed under a comment. The base codes are spread in because
   * this set replaces the inherited one.
   */
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'chapter_source_changed',
    'chapter_source_updating',
    'conflict',
    'invalid_anchor_offset',
    'paragraph_content_hash_mismatch',
  ])

  /**
   * Without a paragraph, gives what the server lists for the chapter; with one, gives that
   * paragraph's comments alone.
   */
  paragraphComments = (
    workId: string,
    chapterId: string,
    sort: ReaderParagraphCommentSort,
    paragraphId?: string,
  ): Read<readonly ReaderParagraphComment[]> => {
    const path = apiPath`/api/v1/reader/works/${workId}/paragraph-comments`
    const queryParameters = { chapter_id: chapterId, paragraph_id: paragraphId, sort }
    const read = this.readList(path, ReaderParagraphComment, { ...open, queryParameters })
    if (paragraphId === undefined) return read
    // Filters the answer by paragraph id as well, so a comment that belongs to another paragraph
    // never gets through, whatever the server sends. For 'p2', an answer with comments on 'p1' and
    // 'p2' keeps only the second.
    return readAs(read, (comments) => comments.filter((comment) => comment.paragraphId === paragraphId))
  }

  /**
   * Takes no sort, unlike `paragraphComments`, and leaves the order as it comes.
   */
  chapterComments = (workId: string, chapterId: string) =>
    this.readList(apiPath`/api/v1/reader/works/${workId}/chapter-comments`, ReaderParagraphComment, {
      ...open,
      queryParameters: { chapter_id: chapterId },
    })

  createComment = (place: CommentedPlace, body: string) =>
    this.write('POST', '/api/v1/reader/paragraph-comments', ReaderParagraphComment, {
      data: {
        work_id: place.workId,
        chapter_id: place.chapterId,
        paragraph_id: place.paragraphId,
        paragraph_index: place.paragraphIndex,
        anchor_start_offset: place.anchorStartOffset,
        anchor_end_offset: place.anchorEndOffset,
        body,
        source_version: place.sourceVersion ?? undefined,
      },
    })

  /**
   * Sends no paragraph, offsets or version. The answer is still read as ReaderParagraphComment,
   * the model for both kinds.
   */
  createChapterComment = (workId: string, chapterId: string, body: string) =>
    this.write('POST', '/api/v1/reader/chapter-comments', ReaderParagraphComment, {
      data: { work_id: workId, chapter_id: chapterId, body },
    })

  updateParagraphComment = (commentId: string, body: string) =>
    this.write('PUT', apiPath`/api/v1/reader/paragraph-comments/${commentId}`, ReaderParagraphComment, {
      data: { body },
    })

  updateChapterComment = (commentId: string, body: string) =>
    this.write('PUT', apiPath`/api/v1/reader/chapter-comments/${commentId}`, ReaderParagraphComment, { data: { body } })

  deleteParagraphComment = (commentId: string) =>
    this.write('DELETE', apiPath`/api/v1/reader/paragraph-comments/${commentId}`)

  deleteChapterComment = (commentId: string) =>
    this.write('DELETE', apiPath`/api/v1/reader/chapter-comments/${commentId}`)

  /**
   * Sends the state that is wanted, not a flip as `toggleDiscussionLike` does, so the request says
   * by itself how the like should stand.
   */
  setParagraphCommentLike = (commentId: string, liked: boolean) =>
    this.write('POST', apiPath`/api/v1/reader/paragraph-comments/${commentId}/like`, ReaderParagraphComment, {
      data: { liked },
    })

  setChapterCommentLike = (commentId: string, liked: boolean) =>
    this.write('POST', apiPath`/api/v1/reader/chapter-comments/${commentId}/like`, ReaderParagraphComment, {
      data: { liked },
    })

  paragraphCommentReplies = (commentId: string) =>
    this.readList(apiPath`/api/v1/reader/paragraph-comments/${commentId}/replies`, ReaderCommentReply, open)

  chapterCommentReplies = (commentId: string) =>
    this.readList(apiPath`/api/v1/reader/chapter-comments/${commentId}/replies`, ReaderCommentReply, open)

  /**
   * `commentId` stays that of the comment even when a reply is answered; `replyToReplyId` then
   * names that reply. Undefined or an empty string leaves the field out of the body altogether.
   */
  createParagraphCommentReply = (commentId: string, body: string, replyToReplyId?: string) =>
    this.write('POST', apiPath`/api/v1/reader/paragraph-comments/${commentId}/replies`, ReaderCommentReply, {
      data: commentReplyBody(body, replyToReplyId),
    })

  createChapterCommentReply = (commentId: string, body: string, replyToReplyId?: string) =>
    this.write('POST', apiPath`/api/v1/reader/chapter-comments/${commentId}/replies`, ReaderCommentReply, {
      data: commentReplyBody(body, replyToReplyId),
    })
}

export const readerParagraphCommentApi = service(
  'ReaderParagraphCommentApi',
  () => new ReaderParagraphCommentApi(find(httpUtil)),
)
