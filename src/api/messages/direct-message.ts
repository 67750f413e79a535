import { jsonTrimmed } from '../../core/json'
import {
  date,
  type Field,
  int,
  intOrNull,
  list,
  looseFlag,
  type ModelOf,
  model,
  object,
  objectOrNull,
  pageOf,
  textOrNull,
  trimmed,
  trimmedOrNull,
  trimmedTexts,
  word,
} from '../../core/model'

/** One of the server's words, which may have blanks around it. */
const trimmedWord = <const Word extends string, const Fallback extends Word | null>(
  key: string,
  words: readonly Word[],
  fallback: Fallback,
): Field<Word | Fallback> => {
  const read = word(key, words, fallback)
  return (map) => read({ [key]: jsonTrimmed(map, key) })
}

const Picture = model({ imageId: trimmed('image_id'), width: intOrNull('width'), height: intOrNull('height') })

export const DirectMessage = model({
  messageId: trimmed('message_id'),
  /** Its place in the conversation; grows with every message. */
  seq: int('seq'),
  fromMe: looseFlag('from_me'),
  /** Null for a kind that this client doesn't know. */
  kind: trimmedWord('kind', ['text', 'image', 'recalled'], null),
  text: textOrNull('text'),
  image: objectOrNull('image', Picture, ({ imageId }) => imageId !== ''),
  sentAt: date('sent_at'),
  /** The name that the sender's device gave it. */
  clientMessageId: trimmedOrNull('client_message_id'),
})
export interface DirectMessage extends ModelOf<typeof DirectMessage> {}

/** What stays of a message that its sender has taken back. */
export const asRecalled = (message: DirectMessage): DirectMessage =>
  DirectMessage.with(message, { kind: 'recalled', text: null, image: null })

const hasId = ({ messageId }: DirectMessage) => messageId !== ''

/** The other one in a conversation. */
export const DirectMessagePeer = model({
  userId: trimmed('user_id'),
  displayName: trimmedOrNull('display_name'),
  avatarUrl: trimmedOrNull('avatar_url'),
  /** The account is gone. */
  deleted: looseFlag('deleted'),
})
export interface DirectMessagePeer extends ModelOf<typeof DirectMessagePeer> {}

/** Until both have written, a conversation is a request of the one to the other. */
const status = trimmedWord('state', ['none', 'active', 'request_incoming', 'request_outgoing'], 'active')

/** A restriction that this client doesn't know is one all the same. */
const restriction: Field<'awaiting_reply' | 'unavailable' | null> = (map) =>
  jsonTrimmed(map, 'send_restriction') === ''
    ? null
    : trimmedWord('send_restriction', ['awaiting_reply', 'unavailable'], 'unavailable')(map)

/** How the reader and somebody else stand. */
export const DirectMessageConversationState = model({
  /** Null as long as nobody has written. */
  conversationId: trimmedOrNull('conversation_id'),
  peer: object('peer', DirectMessagePeer),
  status,
  canSend: looseFlag('can_send'),
  canSendImages: looseFlag('can_send_images'),
  restriction,
  /** The newest message that the reader has seen. */
  lastReadSeq: int('last_read_seq'),
  isBlocked: looseFlag('blocked_by_viewer'),
})
export interface DirectMessageConversationState extends ModelOf<typeof DirectMessageConversationState> {}

/** A conversation as a list shows it. */
export const DirectMessageConversation = model(
  {
    conversationId: trimmed('conversation_id'),
    peer: object('peer', DirectMessagePeer),
    status,
    lastMessage: objectOrNull('last_message', DirectMessage, hasId),
    unreadCount: int('unread_count'),
    updatedAt: date('updated_at'),
  },
  { time: ({ updatedAt, lastMessage }) => updatedAt ?? lastMessage?.sentAt ?? null },
)
export interface DirectMessageConversation extends ModelOf<typeof DirectMessageConversation> {}

export const DirectMessageConversationPage = model(
  pageOf(DirectMessageConversation, ({ conversationId }) => conversationId !== ''),
)

/** Some messages of a conversation that follow each other, the oldest first. */
export const DirectMessagePage = model({
  items: (map) => [...list('items', DirectMessage, hasId)(map)].sort((one, other) => one.seq - other.seq),
  hasMoreBefore: looseFlag('has_more_before'),
  /** All that have been taken back in this conversation. */
  recalledIds: trimmedTexts('recalled_message_ids'),
})
export interface DirectMessagePage extends ModelOf<typeof DirectMessagePage> {}

export const DirectMessageSummary = model({
  mainUnread: int('main_unread'),
  requestCount: int('request_count'),
  requestUnread: int('request_unread'),
})
export interface DirectMessageSummary extends ModelOf<typeof DirectMessageSummary> {}
