import { computed, signal } from '@preact/signals'
import { directMessageSession, MessagesUnavailable } from '../../common/messages/direct-message-session'
import type { DirectMessageChatArgs } from '../../common/route-arguments/message-routes'
import { openUserHomeCallback } from '../../common/users/open-user-home'
import { developerLog } from '../../core/developer-log'
import { startPoller } from '../../core/poller'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { asFailure } from '../../platform/failure'
import { ChatActions } from './chat-actions'
import { chatRows } from './chat-rows'
import { ChatSending } from './chat-sending'

const newsInterval = 5000

/** A conversation between the reader and somebody else. */
export class DirectMessageChatController extends PageController {
  readonly session = find(directMessageSession)
  readonly isWithSelf: boolean
  readonly history
  readonly outbox
  readonly sending: ChatSending
  readonly actions: ChatActions
  private readonly loads = this.latest()

  /** Whether the reader sees the newest message; the list says so. */
  readonly isAtEnd = signal(true)
  /** Somebody has written while the reader was looking at something older. */
  readonly hasNewBelow = signal(false)

  get peerUserId(): string {
    return this.args.peerUserId
  }

  constructor(private readonly args: DirectMessageChatArgs) {
    super()
    this.isWithSelf = args.peerUserId === find(localStorageService).userId
    const { history, outbox } = this.session.with(args.peerUserId)
    this.history = history
    this.outbox = outbox
    this.sending = new ChatSending(this)
    this.actions = new ChatActions(this)
    this.watch(() => this.newestOfPeer.value, this.noteNews)
    this.watch(() => this.isAtEnd.value, this.noteEnd)
  }

  /** How the two stand; null while the conversation can't be shown. */
  readonly state = computed(() =>
    this.session.isAvailable.value && this.history.isLoaded.value ? this.history.state.value : null,
  )
  /** Also when it stood here before, and the server has since said no. */
  readonly hasFailed = computed(
    () => !this.state.value && !this.loads.busy.value && (!!this.loads.failure.value || this.history.isLoaded.value),
  )
  readonly peer = computed(() => this.state.value?.peer ?? this.args.peer)
  readonly rows = computed(() =>
    chatRows(
      this.history.messages.value.filter(({ kind }) => kind !== null),
      this.outbox.messages.value.filter(({ isStillTyped }) => !isStillTyped),
    ),
  )
  /** The reader has written first, and the other has to answer before more can be said. */
  readonly isAwaitingReply = computed(
    () => this.state.value?.restriction === 'awaiting_reply' && this.history.messages.value.length > 0,
  )

  protected override onReady(): void {
    if (this.isWithSelf) return
    void this.load()
    const isSeen = () => navigator.topPage.peek()?.controller === this
    const [interval, poll] = [() => newsInterval, this.askForNews]
    this.onClose(startPoller({ wanted: () => 'news', interval, isSeen, poll, onBroken: () => {} }))
    this.onClose(() => void this.session.refreshInbox())
  }

  override handleBack(): boolean {
    return this.sending.closeDrawer()
  }

  load = (): Promise<void> =>
    this.loads.run(async () => {
      const mayWrite = this.session.isAvailable.peek() || (await this.session.askAvailability())
      if (!mayWrite) throw new MessagesUnavailable('This account can’t write to others')
      await this.history.refresh()
    }, this.markRead)

  /** Asks anew how the two stand, such as after a refusal. A failure waits for the next time. */
  askForNews = async (): Promise<void> => {
    try {
      await this.history.refresh()
      this.markRead()
    } catch (thrown) {
      developerLog('DirectMessageChatController', '补新消息失败', asFailure(thrown))
    }
  }

  /** Somebody without an account any more has no page. */
  get openPeer(): (() => void) | undefined {
    return this.peer.value?.deleted ? undefined : openUserHomeCallback(this.peerUserId)
  }

  private readonly newestOfPeer = computed(
    () => this.history.messages.value.findLast(({ fromMe }) => !fromMe)?.seq ?? 0,
  )

  private readonly noteNews = (seq: number): void => {
    // The first one of theirs may also come in from above.
    const isNew = seq > (this.state.peek()?.lastReadSeq ?? 0)
    if (isNew && !this.isAtEnd.peek()) this.hasNewBelow.value = true
  }

  private readonly noteEnd = (isAtEnd: boolean): void => {
    if (!isAtEnd) return
    this.hasNewBelow.value = false
    this.markRead()
  }

  /** Only what the reader has before their eyes, with nothing over it. */
  private readonly markRead = (): void => {
    const isInSight = !document.hidden && this.isAtEnd.peek() && navigator.top.peek()?.controller === this
    if (isInSight) void this.history.markRead()
  }
}
