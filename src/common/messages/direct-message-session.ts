import { computed, signal } from '@preact/signals'
import { DirectMessageConversation, DirectMessageSummary } from '../../api/messages/direct-message'
import { type DirectMessageFolder, readerDirectMessageApi } from '../../api/messages/reader-direct-message-api'
import { type AccountChange, AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import { developerLog } from '../../core/developer-log'
import { Latest, type Read } from '../../core/latest'
import type { Page } from '../../core/model'
import { isGuest, sameAccount } from '../../core/present-account'
import { find, service } from '../../core/registry'
import { runTogether } from '../../core/run-together'
import { asFailure, Failure } from '../../platform/failure'
import { PagedList } from '../lists/paged-list'
import { DirectMessageHistory } from './direct-message-history'
import { DirectMessageOutbox, type OutboxRest } from './direct-message-outbox'
import { DirectMessagePictures } from './direct-message-pictures'

/** The server doesn't let this account write to others, or be written to. */
export class MessagesUnavailable extends Failure {}

/** One conversation: what has arrived, and what is on its way. */
export interface DirectMessageThread {
  readonly history: DirectMessageHistory
  readonly outbox: DirectMessageOutbox
}

const nothing = DirectMessageSummary({})

/** What readers write to each other, as every page sees it. Lives as long as the app. */
export class DirectMessageSession {
  private readonly api = find(readerDirectMessageApi)
  /** Null until the server has said it. */
  private readonly isAllowed = signal<boolean | null>(null)
  private readonly known = signal(nothing)
  /** How often the unread were counted: only the newest count holds. */
  private counts = 0

  /** Whether the reader can write to others, as far as the server has said. */
  readonly isAvailable = computed(() => this.isAllowed.value === true && !isGuest())
  /** Whether the server has said that this reader gets no messages. */
  readonly isRefused = computed(() => this.isAllowed.value === false)
  readonly summary = computed(() => (this.isAvailable.value ? this.known.value : nothing))
  readonly unread = computed(() => this.summary.value.mainUnread + this.summary.value.requestUnread)
  readonly folders = { main: this.folder('main'), requests: this.folder('requests') }

  readonly pictures = new DirectMessagePictures(this.api)
  private readonly threads = new Map<string, DirectMessageThread>()
  /** What a reader whose session ran out was writing: only they get it back. */
  private left: { readonly userId: string; readonly rests: ReadonlyMap<string, OutboxRest> } | null = null

  constructor() {
    const reset = (change: AccountChange) => this.reset(change)
    registerAccountReset({ order: AccountResetOrder.directMessageSession, name: 'directMessages', reset })
  }

  /** The conversation with somebody, open or not. */
  with = (peerUserId: string): DirectMessageThread => {
    const thread = this.threads.get(peerUserId) ?? this.threadWith(peerUserId)
    this.threads.set(peerUserId, thread)
    return thread
  }

  /** What the server says now. A request that fails says nothing, and throws. */
  askAvailability = runTogether(async (): Promise<boolean> => {
    if (isGuest()) return false
    const isAllowed = await this.api.availability().ask(sameAccount())
    if (!isAllowed && this.isAllowed.peek()) this.reset()
    this.isAllowed.value = isAllowed
    return isAllowed
  })

  /** Counts anew what is unread. */
  refreshSummary = runTogether(() => this.countUnread())

  /** Everything that lists of conversations show. */
  refreshInbox = async (): Promise<void> => {
    const summary = this.refreshSummary()
    if (this.isRefused.peek()) await summary
    if (this.isRefused.peek()) return
    const { main, requests } = this.folders
    await Promise.all([summary, main.refresh(), requests.refresh()])
  }

  /** The reader has seen a conversation up to a message. */
  markConversationRead = (conversationId: string, seq: number): Promise<void> => {
    const asRead = (conversation: DirectMessageConversation) =>
      conversation.lastMessage && seq >= conversation.lastMessage.seq
        ? DirectMessageConversation.with(conversation, { unreadCount: 0 })
        : conversation
    for (const folder of Object.values(this.folders)) folder.update(conversationId, asRead)
    // A count that is under way may not know of it.
    return this.countUnread()
  }

  private async countUnread(): Promise<void> {
    const isSameAccount = sameAccount()
    const count = ++this.counts
    try {
      if (!(await this.askAvailability())) return
      const summary = await this.api.summary().ask(isSameAccount)
      if (count === this.counts) this.known.value = summary
    } catch (thrown) {
      developerLog('DirectMessageSession', '私信未读摘要刷新失败', asFailure(thrown))
    }
  }

  private reset({ expiredUserId, signedInUserId }: AccountChange = {}): void {
    const { left } = this
    const rests = new Map([...this.threads].map(([userId, { outbox }]) => [userId, outbox.rest]))
    this.left = expiredUserId ? { userId: expiredUserId, rests } : null
    for (const { outbox } of this.threads.values()) outbox.clear()
    this.threads.clear()
    this.pictures.clear()
    if (left && left.userId === signedInUserId) {
      for (const [userId, rest] of left.rests) this.threads.set(userId, this.threadWith(userId, rest))
    }
    this.isAllowed.value = null
    this.known.value = nothing
    for (const folder of Object.values(this.folders)) folder.clear()
  }

  private threadWith(peerUserId: string, rest?: OutboxRest): DirectMessageThread {
    const history = new DirectMessageHistory(this.api, peerUserId, this.markConversationRead)
    return { history, outbox: new DirectMessageOutbox(this.api, peerUserId, history, this.pictures, rest) }
  }

  private folder(name: DirectMessageFolder): PagedList<DirectMessageConversation> {
    const fetchPage = (cursor?: string): Read<Page<DirectMessageConversation>> => ({
      kept: () => null,
      ask: async (isCurrent) => {
        const mayAsk = this.isAvailable.peek() || (await this.askAvailability())
        if (!mayAsk) throw new MessagesUnavailable('This account can’t write to others')
        return this.api.conversations(name, cursor).ask(isCurrent)
      },
    })
    const keyOf = ({ conversationId }: DirectMessageConversation) => conversationId
    return new PagedList(new Latest({ isClosed: false }), fetchPage, keyOf, { startsLater: true, keepsLength: true })
  }
}

export const directMessageSession = service('DirectMessageSession', () => new DirectMessageSession())
