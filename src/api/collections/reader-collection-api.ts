/*
 * Reads and changes booklists and what belongs to them: membership, subscriptions, managers,
 * discussion, notices and local tags. Reading methods return an object whose `ask` fetches the
 * answer, while writing methods send at once and take a model for the answer where one is wanted.
 * A change to the booklist itself also raises a static signal, shared by all instances, after the
 * server has accepted it. Discussion posts and replies use the same models, and a single post is
 * found by asking for the list that holds it.
 */
import { signal } from '@preact/signals'
import type { Json } from '../../core/json'
import { list } from '../../core/model'
import { find, service } from '../../core/registry'
import { baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { invalidResponse } from '../../net/backend-api-error'
import { httpUtil } from '../../net/http-util'
import { CommentSubmissionsApi } from '../comments/comment-submissions-api'
import { ReaderFeedCollection } from './collection'
import { CollectionMembership, ReaderCollectionDetail } from './collection-detail'
import {
  CollectionDiscussionOpening,
  ReaderBooklistDiscussionListResponse,
  ReaderBooklistDiscussionPost,
} from './discussion'
import { CollectionLocalTag, CollectionLocalTagList, CollectionNotice, CollectionNoticeList } from './notices-and-tags'

/**
 * What `update` sends. Title, description and works must be given even when only one of them
 * changes.
 */
interface CollectionChange {
  readonly title: string
  readonly description: string
  /** Left out, they stay. */
  readonly tags?: readonly string[]
  /**
   * An empty array is sent as an empty list, not left out as missing `tags` are.
   */
  readonly workIds: readonly string[]
}

/**
 * Narrows which page of a discussion is asked for. Each part left out reaches the query as
 * undefined.
 */
interface DiscussionQuestion {
  /** A post that must be among them. */
  readonly postId?: string
  readonly sort?: string
  readonly cursor?: string
}

interface RepliesQuestion {
  readonly cursor?: string
  readonly limit?: number
  /** A reply that must be among them. */
  readonly replyId?: string
}

/** Somebody who keeps a booklist together with its owner, or is asked to. */
export interface CollectionManagerInvitation {
  readonly collectionId: string
  /**
   * Null when the server gives no string; a missing title doesn't make the invitation invalid.
   */
  readonly collectionTitle: string | null
  readonly userId: string
  /**
   * Falls back to the account name and then to the user id, so it is there whenever the id is.
   */
  readonly displayName: string
  readonly inviterName: string
  /**
   * True only for a real boolean true; a missing value, 1 or "true" counts as not yet accepted.
   */
  readonly accepted: boolean
}

/**
 * Takes the first value that is neither null nor undefined, and that one must be a string. So
 * (null, 'ann', 'u1') gives 'ann', but (undefined, 7, 'u1') throws instead of going on to 'u1'. An
 * empty string is accepted, and having no value at all throws too.
 */
const requiredText = (...values: readonly unknown[]): string => {
  const value = values.find((value) => value !== null && value !== undefined)
  if (typeof value !== 'string') throw invalidResponse()
  return value
}

/**
 * Checks by hand instead of through `model`, so an entry without its ids or an inviter is refused
 * as an invalid response.
 */
const readInvitation = (map: Json): CollectionManagerInvitation => ({
  collectionId: requiredText(map.collection_id),
  collectionTitle: typeof map.collection_title === 'string' ? map.collection_title : null,
  userId: requiredText(map.user_id),
  displayName: requiredText(map.display_name, map.account_name, map.user_id),
  inviterName: requiredText(map.inviter_name, map.invited_by),
  accepted: map.accepted === true,
})

/**
 * Shared by the reads of details, discussions, replies, notices and local tags. Reads without it,
 * such as `membership`, keep the default mode.
 */
const open = { authMode: 'optionalToken' } as const
const pathOf = (collectionId: string) => apiPath`/api/v1/reader/collections/${collectionId}`
/**
 * The outer template is an ordinary one, so the post id needs its own `apiPath`. Tagging the outer
 * one instead would put the finished collection path through `apiPath` a second time.
 */
const postPath = (collectionId: string, postId: string) => `${pathOf(collectionId)}/discussion/${apiPath`${postId}`}`

/** Booklists: their works, their discussion, their notices and who keeps them. */
export class ReaderCollectionApi extends CommentSubmissionsApi {
  /** Rises when the reader has changed, published, hidden or deleted a booklist: lists of booklists then load again. */
  static readonly visibilityRevision = signal(0)

  /** Rises when the reader has joined a discussion: lists of those they take part in then load again. */
  static readonly joinedRevision = signal(0)

  /**
   * This set takes the place of the inherited one, so the base codes must be spread in or they
   * would no longer be known here.
   */
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'collection_discussion_not_open',
    'collection_discussion_closed',
    'collection_discussion_join_required',
    'collection_discussion_threshold_not_met',
    'collection_discussion_application_not_allowed',
  ])

  detail = (collectionId: string) => this.read(pathOf(collectionId), ReaderCollectionDetail, open)

  update = async (collectionId: string, { title, description, tags, workIds }: CollectionChange): Promise<void> => {
    // The server takes works as objects with a `work_id`, here and in ReaderBooklistApi.create,
    // but local tags send bare ids.
    const books = workIds.map((work_id) => ({ work_id }))
    await this.write('PUT', pathOf(collectionId), null, { data: { title, description, tags, books } })
    // Comes after the await, so a write that fails throws first and no list reloads for nothing.
    // Raised earlier, lists could load again before the change is made.
    ReaderCollectionApi.visibilityRevision.value++
  }

  /**
   * Uses the same method and path as `update`, but the body holds nothing besides the visibility.
   */
  updateVisibility = async (collectionId: string, visibility: 'public' | 'private'): Promise<void> => {
    await this.write('PUT', pathOf(collectionId), null, { data: { visibility } })
    ReaderCollectionApi.visibilityRevision.value++
  }

  delete = async (collectionId: string): Promise<void> => {
    await this.write('DELETE', pathOf(collectionId))
    ReaderCollectionApi.visibilityRevision.value++
  }

  /**
   * The three membership methods share one path and differ in the HTTP method. All are read as
   * CollectionMembership, so joining or leaving gives the new standing without a second read.
   */
  membership = (collectionId: string) => this.read(`${pathOf(collectionId)}/membership`, CollectionMembership)
  joinMembership = (collectionId: string) =>
    this.write('POST', `${pathOf(collectionId)}/membership`, CollectionMembership)
  leaveMembership = (collectionId: string) =>
    this.write('DELETE', `${pathOf(collectionId)}/membership`, CollectionMembership)

  /**
   * Asks for `keepalive`, which in fetch lets a request finish even if the page that sent it is
   * closed.
   */
  subscribe = (collectionId: string) =>
    this.write('PUT', apiPath`/api/v1/reader/subscriptions/collections/${collectionId}`, null, { keepalive: true })
  unsubscribe = (collectionId: string) =>
    this.write('DELETE', apiPath`/api/v1/reader/subscriptions/collections/${collectionId}`, null, { keepalive: true })

  /**
   * Asks for 50 booklists and passes no cursor, so this method doesn't page any further.
   */
  subscribedCollections = () =>
    this.read('/api/v1/reader/collections/subscriptions', list('items', ReaderFeedCollection), {
      queryParameters: { limit: 50 },
    })

  /** A guest shares as well, but the server counts only readers. */
  recordShare = async (collectionId: string): Promise<void> => {
    // Resolves without a request for a guest, so a caller can await it in either case.
    if (!this.http.hasSession) return
    await this.write('POST', `${pathOf(collectionId)}/shares`, null, { data: { channel: 'system_share' } })
  }

  /**
   * Invites by account name, whereas `removeManager` needs the user id, which `managerInvitations`
   * gives for each entry.
   */
  inviteManager = (collectionId: string, accountName: string) =>
    this.write('POST', `${pathOf(collectionId)}/managers`, null, { data: { account_name: accountName } })

  /** Who keeps a booklist; without one, what the reader is invited to. */
  managerInvitations = (collectionId: string | null) =>
    this.readList(
      collectionId === null ? '/api/v1/reader/collection-manager-invitations' : `${pathOf(collectionId)}/managers`,
      readInvitation,
    )

  acceptManagerInvitation = (collectionId: string) =>
    this.write('POST', `${pathOf(collectionId)}/manager-invitation/accept`)

  /** Whether the reader keeps the booklist together with its owner. */
  acceptedManager = (collectionId: string) =>
    this.read(`${pathOf(collectionId)}/my-management-access`, ({ accepted }) => accepted === true)

  removeManager = (collectionId: string, userId: string) =>
    this.write('DELETE', `${pathOf(collectionId)}/managers/${apiPath`${userId}`}`)

  /**
   * With `postId`, the server is asked for a page that holds that post, among others.
   * `discussionPost` builds on this and picks the post out by its id.
   */
  discussion = (collectionId: string, { postId, sort, cursor }: DiscussionQuestion = {}) =>
    this.read(`${pathOf(collectionId)}/discussion`, ReaderBooklistDiscussionListResponse, {
      ...open,
      queryParameters: { post_id: postId, sort, cursor },
    })

  /** The post as it is now; null when it is gone. */
  discussionPost = async (collectionId: string, postId: string): Promise<ReaderBooklistDiscussionPost | null> =>
    (await this.discussion(collectionId, { postId }).ask()).items.find(({ id }) => id === postId) ?? null

  /**
   * Answers with the same page model as `discussion`, since a reply is read as a post too.
   */
  discussionReplies = (collectionId: string, postId: string, { cursor, limit, replyId }: RepliesQuestion = {}) =>
    this.read(`${postPath(collectionId, postId)}/replies`, ReaderBooklistDiscussionListResponse, {
      ...open,
      queryParameters: { reply_id: replyId, cursor, limit },
    })

  /**
   * `has_title` is given only when true; false becomes undefined. The title itself travels as the
   * first line of `body`, and `discussionTextOf` takes it off again for display if it has at most
   * 60 characters.
   */
  postDiscussion = (collectionId: string, body: string, hasTitle: boolean) =>
    this.write('POST', `${pathOf(collectionId)}/discussion`, ReaderBooklistDiscussionPost, {
      data: { body, has_title: hasTitle || undefined },
    })

  /**
   * `postId` names the thread in the path, and `replyToPostId` the post answered within it. Null
   * becomes undefined, but an empty string would be sent as it is.
   */
  postDiscussionReply = (collectionId: string, postId: string, body: string, replyToPostId?: string | null) =>
    this.write('POST', `${postPath(collectionId, postId)}/replies`, ReaderBooklistDiscussionPost, {
      data: { body, reply_to_post_id: replyToPostId ?? undefined },
    })

  /**
   * Sends only the body, so a title has to stay in its first line.
   */
  updateDiscussionPost = (collectionId: string, postId: string, body: string) =>
    this.write('PUT', postPath(collectionId, postId), ReaderBooklistDiscussionPost, { data: { body } })

  deleteDiscussionPost = (collectionId: string, postId: string) => this.write('DELETE', postPath(collectionId, postId))

  /** Flips the reader's like, so never repeat it on a guess: the answer tells how it stands. */
  toggleDiscussionLike = (collectionId: string, postId: string) =>
    this.write('POST', `${postPath(collectionId, postId)}/like`, ReaderBooklistDiscussionPost)

  /**
   * Pinning and unpinning share one path, so the post id is needed for both.
   */
  pinDiscussion = (collectionId: string, postId: string, pin: boolean) =>
    this.write(pin ? 'PUT' : 'DELETE', `${pathOf(collectionId)}/discussion/pin/${apiPath`${postId}`}`)

  setDiscussionRules = (collectionId: string, rules: string) =>
    this.write('PUT', `${pathOf(collectionId)}/discussion/rules`, null, { data: { rules_text: rules } })

  discussionOpening = (collectionId: string) =>
    this.read(`${pathOf(collectionId)}/discussion-opening`, CollectionDiscussionOpening)

  /**
   * The answer has the shape that `discussionOpening` reads, so a caller can show the new status
   * from it directly.
   */
  applyDiscussionOpening = (collectionId: string) =>
    this.write('POST', `${pathOf(collectionId)}/discussion-opening/applications`, CollectionDiscussionOpening)

  notices = (collectionId: string) => this.read(`${pathOf(collectionId)}/notices`, CollectionNoticeList, open)

  publishNotice = (collectionId: string, title: string, body: string) =>
    this.write('POST', `${pathOf(collectionId)}/notices`, CollectionNotice, { data: { title, body } })

  /**
   * Title and body both go along each time; to change one, pass the other as it stands.
   */
  updateNotice = (collectionId: string, noticeId: string, title: string, body: string) =>
    this.write('PUT', `${pathOf(collectionId)}/notices/${apiPath`${noticeId}`}`, CollectionNotice, {
      data: { title, body },
    })

  withdrawNotice = (collectionId: string, noticeId: string) =>
    this.write('DELETE', `${pathOf(collectionId)}/notices/${apiPath`${noticeId}`}`)

  localTags = (collectionId: string) => this.read(`${pathOf(collectionId)}/local-tags`, CollectionLocalTagList, open)

  createLocalTag = (collectionId: string, name: string, workIds: readonly string[]) =>
    this.write('POST', `${pathOf(collectionId)}/local-tags`, CollectionLocalTag, { data: { name, work_ids: workIds } })

  /** Without works, only the name changes. */
  updateLocalTag = (collectionId: string, tagId: string, name: string, workIds?: readonly string[]) =>
    this.write('PUT', `${pathOf(collectionId)}/local-tags/${apiPath`${tagId}`}`, CollectionLocalTag, {
      data: { name, work_ids: workIds },
    })

  deleteLocalTag = (collectionId: string, tagId: string) =>
    this.write('DELETE', `${pathOf(collectionId)}/local-tags/${apiPath`${tagId}`}`)
}

/**
 * The factory looks up the shared `httpUtil`; tests skip it and construct the class with an HTTP
 * client of their own.
 */
export const readerCollectionApi = service('ReaderCollectionApi', () => new ReaderCollectionApi(find(httpUtil)))
