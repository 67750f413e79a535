import { sha256Hex } from '../../core/digest'
import { int, looseFlag, model } from '../../core/model'
import { presentAccount } from '../../core/present-account'
import { find, service } from '../../core/registry'
import { ApiClient, baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { invalidResponse } from '../../net/backend-api-error'
import { httpUtil } from '../../net/http-util'
import { insistently } from '../../net/sent'
import { publicImageUploadBytes } from '../uploads/public-image-upload'
import { ReaderEssay, ReaderEssayImage } from './essay'
import { ReaderEssayCardPage, ReaderEssayTopicPage } from './essay-card'
import { ReaderEssayComment, ReaderEssayCommentPage } from './essay-comment'

export type ReaderEssayDraftBlock = { readonly text: string } | { readonly imageId: string }

export interface ReaderEssayInput {
  readonly title: string | null
  readonly blocks: readonly ReaderEssayDraftBlock[]
  readonly topics: readonly string[]
}

const inputJson = ({ title, blocks, topics }: ReaderEssayInput) => ({
  title,
  blocks: blocks.map((block) =>
    'imageId' in block ? { type: 'image', image_id: block.imageId } : { type: 'text', text: block.text },
  ),
  topics,
})

interface EssayReplyPlace {
  readonly parentCommentId?: string
  readonly replyToCommentId?: string
}

const LikeState = model({ liked: looseFlag('liked'), likeCount: int('like_count') })
const FavoriteState = model({ favorited: looseFlag('favorited'), favoriteCount: int('favorite_count') })

const base = '/api/v1/reader/essays'
const open = { authMode: 'optionalToken' } as const
const uuid = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i
const mostImages = 30
const limit = 20

/** Essays, what others say under them, and their pictures. */
export class ReaderEssayApi extends ApiClient {
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'essay_topic_invalid',
    'essay_not_editable',
  ])
  /** The pictures seen last, under way or there, of one account. */
  private readonly images = new Map<string, Promise<Uint8Array>>()
  private imagesOf = ''

  detail = (essayId: string) => this.read(apiPath`/api/v1/reader/essays/${essayId}`, ReaderEssay, open)

  create = (input: ReaderEssayInput) => this.write('POST', base, ReaderEssay, { data: inputJson(input) })

  update = (essayId: string, input: ReaderEssayInput) =>
    this.write('PATCH', apiPath`/api/v1/reader/essays/${essayId}`, ReaderEssay, { data: inputJson(input) })

  delete = (essayId: string) => this.write('DELETE', apiPath`/api/v1/reader/essays/${essayId}`)

  setLiked = (essayId: string, liked: boolean) =>
    this.write(liked ? 'PUT' : 'DELETE', apiPath`/api/v1/reader/essays/${essayId}/like`, LikeState)

  setFavorited = (essayId: string, favorited: boolean) =>
    this.write(favorited ? 'PUT' : 'DELETE', apiPath`/api/v1/reader/essays/${essayId}/favorite`, FavoriteState)

  favorites = (cursor?: string) =>
    this.read(`${base}/favorites`, ReaderEssayCardPage, { queryParameters: { cursor, limit } })

  userEssays = (userId: string, cursor?: string) =>
    this.read(apiPath`/api/v1/reader/users/${userId}/essays`, ReaderEssayCardPage, {
      ...open,
      queryParameters: { cursor, limit },
    })

  topicEssays = (topic: string, cursor?: string, most = limit) =>
    this.read(apiPath`/api/v1/reader/topics/${topic}/essays`, ReaderEssayTopicPage, {
      ...open,
      queryParameters: { cursor, limit: most },
    })

  comments = (essayId: string, cursor?: string) =>
    this.read(apiPath`/api/v1/reader/essays/${essayId}/comments`, ReaderEssayCommentPage, {
      ...open,
      queryParameters: { cursor, limit },
    })

  replies = (essayId: string, commentId: string, cursor?: string | null) =>
    this.read(apiPath`/api/v1/reader/essays/${essayId}/comments/${commentId}/replies`, ReaderEssayCommentPage, {
      ...open,
      queryParameters: { cursor },
    })

  createComment = (essayId: string, body: string, { parentCommentId, replyToCommentId }: EssayReplyPlace = {}) =>
    this.write('POST', apiPath`/api/v1/reader/essays/${essayId}/comments`, ReaderEssayComment, {
      data: { body, parent_comment_id: parentCommentId, reply_to_comment_id: replyToCommentId },
    })

  deleteComment = (essayId: string, commentId: string) =>
    this.write('DELETE', apiPath`/api/v1/reader/essays/${essayId}/comments/${commentId}`)

  async uploadImage(picture: Uint8Array, contentType: string): Promise<ReaderEssayImage> {
    const data = publicImageUploadBytes(picture, contentType)
    const headers = { 'Content-Type': contentType, 'X-Varnel-Content-Sha256': sha256Hex(data) }
    return insistently(() => this.write('POST', '/api/v1/reader/essay-images', ReaderEssayImage, { data, headers }))
  }

  /** Whoever asks for a picture while it loads, or soon after, gets the same; never that of another account. */
  imageBytes = (imageId: string): Promise<Uint8Array> => {
    if (!uuid.test(imageId)) return Promise.reject(invalidResponse())
    const account = presentAccount()
    if (account !== this.imagesOf) this.images.clear()
    this.imagesOf = account
    const image = this.images.get(imageId) ?? this.fetchImage(imageId)
    this.images.delete(imageId)
    this.images.set(imageId, image)
    const [oldest] = this.images.keys()
    if (this.images.size > mostImages && oldest !== undefined) this.images.delete(oldest)
    return image
  }

  private fetchImage(imageId: string): Promise<Uint8Array> {
    const image = this.request(
      (http) => http.getBytes(apiPath`/api/v1/reader/essay-images/${imageId}`, open),
      (bytes) => bytes as Uint8Array,
    )
    image.catch(() => {
      if (this.images.get(imageId) === image) this.images.delete(imageId)
    })
    return image
  }
}

export const readerEssayApi = service('ReaderEssayApi', () => new ReaderEssayApi(find(httpUtil)))
