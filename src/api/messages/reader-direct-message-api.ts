/*
 * Talks to the server's direct message endpoints for the signed-in reader. Methods built on `read`
 * return something to `ask`, while those built on `write` or `request` return a promise. Each
 * answer passes through a reader: the models fill gaps with fallbacks, but the strict functions
 * here throw `invalidResponse` instead. A picture takes two steps, `uploadImage` first and then
 * `send` with the id that it gave.
 */
import { sha256Hex } from '../../core/digest'
import { isJsonObject, type Json } from '../../core/json'
import { type Field, flag, trimmed } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient, baseErrorCodes } from '../../net/api-client'
import { apiPath } from '../../net/api-path'
import { invalidResponse } from '../../net/backend-api-error'
import { httpUtil } from '../../net/http-util'
import { ContentReport, type ReportReason } from '../safety/content-report'
import {
  DirectMessage,
  DirectMessageConversationPage,
  DirectMessageConversationState,
  DirectMessagePage,
  DirectMessagePeer,
  DirectMessageSummary,
} from './direct-message'

export type DirectMessageFolder = 'main' | 'requests'

/** A text, or a picture that was uploaded before. */
export type DirectMessageContent = { readonly text: string } | { readonly imageId: string }

/**
 * Both parts come from one answer, so the caller learns the conversation's new status and
 * restriction without asking again.
 */
export interface DirectMessageSendResult {
  readonly message: DirectMessage
  readonly conversation: DirectMessageConversationState
}

const base = '/api/v1/reader/direct-messages'
export const messagesPerPage = 30

// Strict: a wrong reading would show a setting, a block or a sent message that isn't there.

const acceptsStrangers: Field<boolean> = ({ accept_stranger_requests: accepts }) => {
  // A missing value or the string "true" is refused too, not read as false.
  if (typeof accepts !== 'boolean') throw invalidResponse()
  return accepts
}

/**
 * One entry that is no object refuses the whole list: `[{}, null]` fails because of the null. The
 * entries' own fields aren't checked, so `{}` alone would give a peer with an empty `userId`.
 */
function blockedPeers({ items }: Json): readonly DirectMessagePeer[] {
  if (!Array.isArray(items) || !items.every(isJsonObject)) throw invalidResponse()
  return items.map((item) => DirectMessagePeer(item))
}

function sendResult({ message, conversation }: Json): DirectMessageSendResult {
  const sent = isJsonObject(message) ? DirectMessage(message) : null
  // `messageId` is checked after the model has trimmed it, so an id of mere blanks is refused like
  // a missing one.
  if (!sent?.messageId || !isJsonObject(conversation)) throw invalidResponse()
  return { message: sent, conversation: DirectMessageConversationState(conversation) }
}

/**
 * A blank id is turned down here, at the upload, instead of failing later when a message is sent
 * with it.
 */
function uploadedId(answer: Json): string {
  const imageId = trimmed('image_id')(answer)
  if (imageId === '') throw invalidResponse()
  return imageId
}

/** What readers write to each other. */
export class ReaderDirectMessageApi extends ApiClient {
  /**
   * This set replaces the one of the base class, so the base codes have to be spread in again.
   */
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'not_found',
    'forbidden',
    'rate_limited',
    'payload_too_large',
    'invalid_value',
    'dm_awaiting_reply',
    'dm_images_require_reply',
    'dm_cannot_send',
    'dm_text_invalid',
    'dm_text_too_long',
    'dm_image_invalid',
    'dm_image_rejected',
    'dm_image_storage_unavailable',
    'dm_image_moderation_unavailable',
  ])

  /** Whether this account may write and be written to at all. */
  availability = () => this.read(`${base}/availability`, flag('enabled'))

  summary = () => this.read(`${base}/summary`, DirectMessageSummary)

  /**
   * The fixed 20 counts conversations and is independent of `messagesPerPage`.
   */
  conversations = (folder: DirectMessageFolder, cursor?: string) =>
    this.read(`${base}/conversations`, DirectMessageConversationPage, {
      queryParameters: { folder, cursor, limit: 20 },
    })

  /**
   * Needs a conversation's id, which is null until somebody has written; until then `peer` gives
   * the same kind of state by the person's id.
   */
  conversation = (conversationId: string) =>
    this.read(`${base}/conversations/${apiPath`${conversationId}`}`, DirectMessageConversationState)

  /** The conversation with somebody, also when there is none yet. */
  peer = (userId: string) => this.read(`${base}/peers/${apiPath`${userId}`}`, DirectMessageConversationState)

  /** The newest messages; or those just before or after one. */
  messages = (conversationId: string, { before, after }: { readonly before?: number; readonly after?: number } = {}) =>
    this.read(`${base}/conversations/${apiPath`${conversationId}`}/messages`, DirectMessagePage, {
      queryParameters: { before_seq: before, after_seq: after, limit: messagesPerPage },
    })

  /**
   * `seq` is a message's place in the conversation, not its id; the answer is the conversation's
   * state afterwards, with its `lastReadSeq`.
   */
  markRead = (conversationId: string, seq: number) =>
    this.write('POST', `${base}/conversations/${apiPath`${conversationId}`}/read`, DirectMessageConversationState, {
      data: { seq },
    })

  /** Sent again with the same `clientMessageId`, it is still one message. */
  send = (userId: string, clientMessageId: string, content: DirectMessageContent) => {
    // The key decides, not its value: `{ text: '' }` still goes out as a text, and `{ imageId: 'x'
    // }` becomes kind "image" with `image_id` "x".
    const said = 'text' in content ? { kind: 'text', text: content.text } : { kind: 'image', image_id: content.imageId }
    const data = { recipient_user_id: userId, client_message_id: clientMessageId, ...said }
    // Rejects when the answer lacks a message id or a conversation, even though the server may
    // have stored the message. Trying again with the same `clientMessageId` then makes no second
    // one.
    return this.write('POST', `${base}/messages`, sendResult, { data })
  }

  /** Takes a JPEG and gives its id, with which it can be sent. */
  uploadImage = (userId: string, data: Uint8Array): Promise<string> =>
    this.write('POST', `${base}/images`, uploadedId, {
      data,
      headers: { 'Content-Type': 'image/jpeg', 'X-Varnel-Content-Sha256': sha256Hex(data) },
      queryParameters: { recipient_user_id: userId },
    })

  /**
   * The answer is raw bytes and no JSON, so it goes through `request` with a parser of its own;
   * the cast gives a type and checks nothing.
   */
  imageBytes = (imageId: string): Promise<Uint8Array> =>
    this.request(
      (http) => http.getBytes(`${base}/images/${apiPath`${imageId}`}`),
      (bytes) => bytes as Uint8Array,
    )

  acceptsStrangers = () => this.read(`${base}/settings`, acceptsStrangers)

  /**
   * Resolves to the setting in the server's answer, not to the argument, so show the result.
   */
  setAcceptsStrangers = (accepts: boolean) =>
    this.write('PATCH', `${base}/settings`, acceptsStrangers, { data: { accept_stranger_requests: accepts } })

  /**
   * The bare name in the call is the strict function above, not this property; `acceptsStrangers`
   * does likewise.
   */
  blockedPeers = () => this.read(`${base}/blocks`, blockedPeers)

  /**
   * Both directions use one path and differ in the verb. No reader is passed, so the new state has
   * to be asked for with `peer` or `blockedPeers`.
   */
  setBlocked = (userId: string, isBlocked: boolean) =>
    this.write(isBlocked ? 'PUT' : 'DELETE', `${base}/blocks/${apiPath`${userId}`}`)

  /** With the messages that show what is wrong. */
  report = (conversationId: string, messageIds: readonly string[], reason: ReportReason) =>
    this.write('POST', '/api/v1/reader/reports', ContentReport, {
      data: {
        target_type: 'direct_message',
        target_id: conversationId,
        evidence_message_ids: messageIds,
        reason_code: reason,
      },
    })
}

/**
 * `find(httpUtil)` stands inside the factory and runs only when that does; tests can pass their
 * own client to the constructor instead.
 */
export const readerDirectMessageApi = service(
  'ReaderDirectMessageApi',
  () => new ReaderDirectMessageApi(find(httpUtil)),
)
