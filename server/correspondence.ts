import type { Account } from './accounts'
import { type Conversation, conversationId, type Message } from './library/conversations'
import { chancesOf, pick } from './library/ids'
import { personOf } from './library/people'
import { Refusal } from './refusal'
import type { State } from './state'

/** How long people of the library take to answer, and anybody to take back what they wrote. */
const secondThoughtsMs = 4000

/** A message with one of these words in it is taken back a little later. */
const regretted = /#recalled|#撤回/i

export const isRecalled = ({ text, sentAt }: Message): boolean =>
  regretted.test(text ?? '') && Date.now() > Date.parse(sentAt) + secondThoughtsMs

const senderOf = (writers: ReadonlySet<string>): string | null => (writers.size === 1 ? [...writers][0]! : null)

/** What readers write to each other. */
export class Correspondence {
  constructor(private readonly state: State) {}

  of = (account: Account): readonly Conversation[] =>
    [...this.state.conversations.values()].filter(({ people }) => people.includes(account.userId)).map(this.withAnswer)

  required(account: Account, id: string): Conversation {
    const found = this.of(account).find((it) => it.id === id)
    if (!found) throw new Refusal(404, 'not_found')
    return found
  }

  /** Also when they haven't written to each other yet. */
  with(account: Account, peerId: string): Conversation {
    const id = conversationId(account.userId, peerId)
    const none = { id, people: [account.userId, peerId], messages: [], read: {} } as const
    return this.of(account).find((it) => it.id === id) ?? none
  }

  add(conversation: Conversation, message: Omit<Message, 'id' | 'seq' | 'sentAt'>): Conversation {
    const seq = (conversation.messages.at(-1)?.seq ?? 0) + 1
    const added = { ...message, id: crypto.randomUUID(), seq, sentAt: new Date().toISOString() }
    return this.keep({ ...conversation, messages: [...conversation.messages, added] })
  }

  markRead(account: Account, conversation: Conversation, seq: number): Conversation {
    const newest = Math.min(seq, conversation.messages.at(-1)?.seq ?? 0)
    const read = Math.max(newest, conversation.read[account.userId] ?? 0)
    return this.keep({ ...conversation, read: { ...conversation.read, [account.userId]: read } })
  }

  peerIn = ({ people }: Conversation, { userId }: Account): string => people.find((id) => id !== userId) ?? userId

  /** Until both have written, it is a request of the one to the other. */
  statusFor(account: Account, { messages }: Conversation): string {
    const writers = new Set(messages.map(({ senderId }) => senderId))
    if (writers.size === 0) return 'none'
    if (writers.size > 1) return 'active'
    return senderOf(writers) === account.userId ? 'request_outgoing' : 'request_incoming'
  }

  /** What the account may do in a conversation. */
  rulesFor(account: Account, conversation: Conversation) {
    const { accounts, acceptsStrangers, blockedUsers } = this.state
    const peerId = this.peerIn(conversation, account)
    const peer = accounts.byId(peerId)
    const status = this.statusFor(account, conversation)
    const isBlocked = blockedUsers.of(account).includes(peerId)
    const isUnwanted = peer !== null && status === 'none' && !acceptsStrangers.of(peer)
    const isClosed = isBlocked || isUnwanted || (peer !== null && blockedUsers.of(peer).includes(account.userId))
    const isWaiting = status === 'request_outgoing'
    return {
      state: status,
      can_send: !isClosed && !isWaiting,
      can_send_images: !isClosed && status === 'active',
      send_restriction: isClosed ? 'unavailable' : isWaiting ? 'awaiting_reply' : null,
      blocked_by_viewer: isBlocked,
    } as const
  }

  unreadBy = ({ userId }: Account, { messages, read }: Conversation): number =>
    messages.filter(({ seq, senderId }) => senderId !== userId && seq > (read[userId] ?? 0)).length

  /** The newest first. */
  inFolder(account: Account, folder: string): readonly Conversation[] {
    const lastAt = ({ messages }: Conversation) => messages.at(-1)?.sentAt ?? ''
    const isThere = (it: Conversation) =>
      it.messages.length > 0 && (this.statusFor(account, it) === 'request_incoming') === (folder === 'requests')
    return this.of(account)
      .filter(isThere)
      .sort((a, b) => lastAt(b).localeCompare(lastAt(a)))
  }

  private keep(conversation: Conversation): Conversation {
    this.state.conversations.set(conversation.id, conversation)
    return conversation
  }

  /** People of the library without an account reply as well, with one of the things they like to say. */
  private readonly withAnswer = (conversation: Conversation): Conversation => {
    const last = conversation.messages.at(-1)
    const others = conversation.people.filter((id) => id !== last?.senderId && !this.state.accounts.byId(id))
    const person = personOf(others[0] ?? '')
    const isNew = last && last.clientId !== null && Date.now() > Date.parse(last.sentAt) + secondThoughtsMs
    if (!person?.replies || !isNew) return conversation
    const [regret = ''] = regretted.exec(last.text ?? '') ?? []
    const text = `${pick(person.replies, chancesOf(last.id))} ${regret}`.trim()
    return this.add(conversation, { senderId: person.id, text, imageId: null, clientId: null })
  }
}
