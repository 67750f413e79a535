import { type ReadonlySignal, signal } from '@preact/signals'
import { asRecalled, type DirectMessage, type DirectMessageConversationState } from '../../api/messages/direct-message'
import {
  type DirectMessageSendResult,
  messagesPerPage,
  type ReaderDirectMessageApi,
} from '../../api/messages/reader-direct-message-api'
import { developerLog } from '../../core/developer-log'
import { sameAccount } from '../../core/present-account'
import { runTogether } from '../../core/run-together'
import { insistently } from '../../net/sent'
import { asFailure } from '../../platform/failure'
import type { ListEnd } from '../lists/paged-list'

type Messages = readonly DirectMessage[]

/** What the reader and somebody else have written to each other, as far as the server has told. */
export class DirectMessageHistory {
  private readonly known = signal<DirectMessageConversationState | null>(null)
  private readonly received = signal<Messages>([])
  private readonly before = signal<ListEnd>('end')
  private readonly hasAll = signal(false)
  /** Nothing is missing up to here. A message that the reader has sent may lie beyond, with others yet to come between. */
  private completeTo = 0
  /** How often the state was set: an answer that was asked for before that is older. */
  private changes = 0

  constructor(
    private readonly api: ReaderDirectMessageApi,
    private readonly peerUserId: string,
    private readonly onRead: (conversationId: string, seq: number) => void,
  ) {}

  /** How the two stand; null until the server has said. */
  get state(): ReadonlySignal<DirectMessageConversationState | null> {
    return this.known
  }

  /** The oldest first. */
  get messages(): ReadonlySignal<Messages> {
    return this.received
  }

  /** Whether there are messages before the first one here. */
  get older(): ReadonlySignal<ListEnd> {
    return this.before
  }

  /** Whether the newest messages are here; without that, nothing here means nothing. */
  get isLoaded(): ReadonlySignal<boolean> {
    return this.hasAll
  }

  /** Asks how the two stand, and for all that has come since the last time. */
  refresh = runTogether(async (): Promise<void> => {
    const isSameAccount = sameAccount()
    await this.readState(isSameAccount)
    const conversationId = this.known.peek()?.conversationId
    for (let isThereMore = Boolean(conversationId); isThereMore; ) {
      const after = this.completeTo
      const page = await this.api.messages(conversationId!, after ? { after } : {}).ask(isSameAccount)
      if (!after) this.before.value = page.hasMoreBefore ? 'more' : 'end'
      this.take(page.items, page.recalledIds)
      this.completeTo = Math.max(after, page.items.at(-1)?.seq ?? 0)
      isThereMore = after > 0 && page.items.length >= messagesPerPage && this.completeTo > after
    }
    this.hasAll.value = true
  })

  loadOlder = async (): Promise<void> => {
    const conversationId = this.known.peek()?.conversationId
    const [first] = this.received.peek()
    if (!conversationId || !first || !['more', 'failed'].includes(this.before.peek())) return
    this.before.value = 'loading'
    try {
      const page = await this.api.messages(conversationId, { before: first.seq }).ask(sameAccount())
      this.take(page.items, page.recalledIds)
      // One that is empty and still says that there is more would be asked for without end.
      this.before.value = page.hasMoreBefore && page.items.length > 0 ? 'more' : 'end'
    } catch (thrown) {
      developerLog('DirectMessageHistory', '更早的消息加载失败', asFailure(thrown))
      this.before.value = 'failed'
    }
  }

  /** Tells the server that the reader has seen everything here, as far as nothing is missing. */
  markRead = runTogether(async (): Promise<void> => {
    const { conversationId, lastReadSeq = 0 } = this.known.peek() ?? {}
    if (!conversationId || lastReadSeq >= this.completeTo) return
    const [isSameAccount, { changes }] = [sameAccount(), this]
    try {
      const state = await insistently(() => this.api.markRead(conversationId, this.completeTo))
      if (!isSameAccount()) return
      if (changes === this.changes) this.setState(state)
      this.onRead(conversationId, state.lastReadSeq)
    } catch (thrown) {
      developerLog('DirectMessageHistory', '已读写入失败', asFailure(thrown))
    }
  })

  /** Something that the reader wrote has arrived. */
  accept({ message, conversation }: DirectMessageSendResult): void {
    this.take([message])
    this.setState(conversation)
  }

  private async readState(isSameAccount: () => boolean): Promise<void> {
    const { changes } = this
    const conversationId = this.known.peek()?.conversationId
    const read = conversationId ? this.api.conversation(conversationId) : this.api.peer(this.peerUserId)
    const state = await read.ask(isSameAccount)
    if (changes === this.changes) this.setState(state)
  }

  private setState(state: DirectMessageConversationState): void {
    this.changes++
    this.known.value = state
  }

  private take(fresh: Messages, recalledIds: readonly string[] = []): void {
    const recalled = new Set(recalledIds)
    const all = new Map([...this.received.peek(), ...fresh].map((message) => [message.messageId, message]))
    this.received.value = [...all.values()]
      .map((message) =>
        recalled.has(message.messageId) && message.kind !== 'recalled' ? asRecalled(message) : message,
      )
      .sort((one, other) => one.seq - other.seq)
  }
}
