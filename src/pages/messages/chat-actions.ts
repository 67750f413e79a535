import type { DirectMessage } from '../../api/messages/direct-message'
import { readerDirectMessageApi } from '../../api/messages/reader-direct-message-api'
import { ReportReason } from '../../api/safety/content-report'
import { directMessagePeerName } from '../../common/messages/conversation-row'
import type { UnsentMessage } from '../../common/messages/direct-message-outbox'
import { sentWords } from '../../common/sending/sent-words'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'
import { type Sent, sendAgain } from '../../net/sent'
import { copyText } from '../../platform/clipboard'
import { type Failure, ignoreFailure } from '../../platform/failure'
import { SafetyText } from '../../text/groups/account/safety-text'
import { VarnelSendingText } from '../../text/groups/app/sending-text'
import { DirectMessageText } from '../../text/groups/messages/direct-message-text'
import { textNow } from '../../text/use-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { DirectMessageChatController } from './chat-controller'
import { chooseReported } from './report-sheet'

/** How long a reader waits without a word, in milliseconds. */
const patience = 1500

type Choice = readonly [label: string, act: () => unknown]

/** One of several things to do; nothing shows where there is none. */
async function offer(title: string, choices: readonly (Choice | false)[]): Promise<void> {
  const options = choices.filter((it) => it !== false).map(([label, value]) => ({ label, value }))
  const act = options.length > 0 && (await VarnelSheet.options({ title, options, selected: null }))
  if (act) await act()
}

async function copy(text: string): Promise<void> {
  const isCopied = await copyText(text).then(() => true, ignoreFailure)
  const { copied, actionFailed } = textNow(DirectMessageText)
  VarnelToast.show(isCopied ? copied : actionFailed)
}

/** The sheet in which the reader agreed is gone by then: on a bad line they hear that it still goes on. */
async function sendAloud<T>(write: () => Promise<T>): Promise<Sent<T>> {
  const late = setTimeout(() => VarnelToast.show(textNow(VarnelSendingText).checking), patience)
  const sent = await sendAgain(write)
  clearTimeout(late)
  return sent
}

/** What can be done with a message, and about who wrote it. */
export class ChatActions {
  private readonly api = find(readerDirectMessageApi)

  constructor(private readonly chat: DirectMessageChatController) {}

  /** What somebody can be reported for, the newest first. */
  get reportable(): readonly DirectMessage[] {
    return this.chat.history.messages.value.filter(isReportable).reverse()
  }

  openForMessage = (message: DirectMessage): Promise<void> => {
    const text = textNow(DirectMessageText)
    return offer(text.messageActionsTitle, [
      !!message.text && [text.copy, () => copy(message.text!)],
      isReportable(message) && [text.report, () => this.report(message.messageId)],
    ])
  }

  openForUnsent = (message: UnsentMessage): Promise<void> => {
    const text = textNow(DirectMessageText)
    return offer(text.messageActionsTitle, [
      !!message.text && [text.copy, () => copy(message.text!)],
      [text.delete, () => this.chat.outbox.discard(message)],
    ])
  }

  openMenu = (): Promise<void> => {
    const text = textNow(DirectMessageText)
    const { openPeer, state, peer } = this.chat
    const { isBlocked = false } = state.peek() ?? {}
    const isThere = !peer.peek()?.deleted
    return offer(peer.peek() ? directMessagePeerName(peer.peek()!) : '', [
      !!openPeer && [text.viewProfile, openPeer],
      [text.reportChat, () => this.report()],
      isThere && !isBlocked && [text.block, () => this.offerBlock(text.blockTitle, text.blockMessage)],
      isThere && isBlocked && [text.unblock, () => this.setBlocked(false)],
    ])
  }

  private async report(messageId?: string): Promise<void> {
    const text = textNow(DirectMessageText)
    const { history, state } = this.chat
    const conversationId = state.peek()?.conversationId
    if (!conversationId || (this.reportable.length === 0 && history.older.peek() === 'end')) {
      VarnelToast.show(text.noReportTarget)
      return
    }
    const chosen = await chooseReported(this.chat, messageId)
    if (!chosen?.length || this.chat.isClosed) return
    const { reasonLabel } = textNow(SafetyText)
    const options = Object.values(ReportReason).map((value) => ({ value, label: reasonLabel(value) }))
    const reason = await VarnelSheet.options({ title: text.reportReasonTitle, options, selected: null })
    if (!reason || this.chat.isClosed) return
    const isAgreed = await VarnelSheet.confirm({
      title: text.reportConfirmTitle,
      message: text.reportConfirmMessage({ count: chosen.length }),
      confirmLabel: text.reportSubmit,
      cancelLabel: text.cancel,
    })
    if (!isAgreed || this.chat.isClosed) return
    const sent = await sendAloud(() => this.api.report(conversationId, chosen, reason))
    if (sent.end !== 'done' && !isAlreadyReported(sent.failure)) {
      developerLog('DirectMessageChatController', '举报失败', sent.failure)
      VarnelToast.show(sentWords(sent, text.reportFailed)!)
      return
    }
    VarnelToast.show(text.reportSubmitted)
    const { isBlocked, peer } = state.peek() ?? {}
    if (!isBlocked && !peer?.deleted && !this.chat.isClosed) {
      await this.offerBlock(text.blockAfterReportTitle, text.blockAfterReportMessage)
    }
  }

  private async offerBlock(title: string, message: string): Promise<void> {
    const { block, cancel } = textNow(DirectMessageText)
    const texts = { title, message, confirmLabel: block, cancelLabel: cancel }
    if (await VarnelSheet.confirm({ ...texts, danger: true })) await this.setBlocked(true)
  }

  private async setBlocked(isBlocked: boolean): Promise<void> {
    const { blocked, unblocked, actionFailed } = textNow(DirectMessageText)
    const sent = await sendAloud(() => this.api.setBlocked(this.chat.peerUserId, isBlocked))
    if (sent.end !== 'done') developerLog('DirectMessageChatController', '屏蔽私信写入失败', sent.failure)
    const news = this.chat.askForNews()
    // Without an answer, how the two stand now tells whether it has arrived.
    if (sent.end === 'unknown') await news
    const isSo = sent.end === 'done' || (sent.end === 'unknown' && this.chat.state.peek()?.isBlocked === isBlocked)
    VarnelToast.show(isSo ? (isBlocked ? blocked : unblocked) : sentWords(sent, actionFailed)!)
    await news
  }
}

/** The server holds one report of a conversation at a time, perhaps this very one. */
const isAlreadyReported = (failure: Failure): boolean =>
  failure instanceof BackendApiError && failure.httpStatus === 409

const isReportable = ({ fromMe, kind }: DirectMessage): boolean => !fromMe && (kind === 'text' || kind === 'image')
