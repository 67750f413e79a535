import { computed, signal } from '@preact/signals'
import type { SendingTrouble } from '../../common/messages/direct-message-outbox'
import { developerLog } from '../../core/developer-log'
import { graphemesOf } from '../../core/graphemes'
import { onChange } from '../../core/on-change'
import { BackendApiError } from '../../net/backend-api-error'
import { asFailure } from '../../platform/failure'
import { pickFile, takePicture } from '../../platform/pick-file'
import { preparePicture } from '../../platform/prepare-picture'
import { closeKeyboard } from '../../platform/screen'
import { VarnelSendingText } from '../../text/groups/app/sending-text'
import { DirectMessageText } from '../../text/groups/messages/direct-message-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { DirectMessageChatController } from './chat-controller'
import { confirmPicture } from './confirm-picture'
import { messageTime } from './message-time'

const longestText = 2000
const longestSide = 2048
/** How long a keyboard takes to come up, in milliseconds. */
const keyboardTime = 400
const pictureEndings = ['jpg', 'jpeg', 'png', 'webp', 'gif', 'avif', 'heic']

type Text = InstanceType<typeof DirectMessageText>

/** What stays above the field until the reader writes something else; everything else is said in passing. */
const lasting: Readonly<Record<string, (text: Text) => string>> = {
  dm_awaiting_reply: (text) => text.awaitingReply,
  dm_cannot_send: (text) => text.cannotSend,
  forbidden: (text) => text.cannotSend,
  dm_text_too_long: (text) => text.textTooLong,
}

const passing: Readonly<Record<string, (text: Text) => string>> = {
  dm_images_require_reply: (text) => text.imagesRequireReply,
  dm_text_invalid: (text) => text.textInvalid,
  invalid_value: (text) => text.textInvalid,
  dm_image_invalid: (text) => text.imageUnsupported,
  payload_too_large: (text) => text.imageTooLarge,
  dm_image_rejected: (text) => text.imageRejected,
  dm_image_storage_unavailable: (text) => text.imageUnavailable,
  dm_image_moderation_unavailable: (text) => text.imageUnavailable,
}

/** When the server lets the reader write again, if it has said; never too early, since it is told in whole minutes. */
function limitWords(text: Text, { params }: BackendApiError): string {
  const words = params.scope === 'new_conversations' ? text.newConversationsLimited : text.rateLimited
  const seconds = Number.parseInt(params.retry_after_seconds ?? '', 10)
  if (!(seconds > 0)) return words
  const time = new Date(Math.ceil((Date.now() + 1000 * seconds) / 60_000) * 60_000)
  return `${words}\n${text.retryAt({ time: messageTime(time) })}`
}

/** Writing in a conversation, and what the reader hears when it doesn't work. */
export class ChatSending {
  readonly note = signal<VarnelInlineError | null>(null)
  readonly isDrawerOpen = signal(false)
  /** Grows with everything that the reader sends, which they want to see. */
  readonly sentCount = signal(0)
  private leaving: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly chat: DirectMessageChatController) {
    const { outbox } = chat
    chat.onClose(onChange(() => outbox.trouble.value, this.explain))
    const canSend = () => chat.state.value?.canSend ?? false
    chat.onClose(onChange(canSend, (can) => can && this.clearNote()))
  }

  /** A text that waits in the field until the server has said whether it may go. */
  readonly isBusy = computed(() =>
    this.chat.outbox.messages.value.some(({ isStillTyped, hasFailed }) => isStillTyped && !hasFailed),
  )

  readonly isEnabled = computed(() => {
    const { state } = this.chat
    return state.value !== null && !state.value.peer.deleted
  })

  sendText = (): void => {
    const text = this.chat.outbox.draft.peek().trim()
    if (text === '' || this.isBusy.peek() || !this.isEnabled.peek()) return
    if (graphemesOf(text).length > longestText) {
      this.note.value = () => textNow(DirectMessageText).textTooLong
      return
    }
    this.clearNote()
    void this.chat.outbox.sendText(text)
    this.sentCount.value++
  }

  sendPicture = async (fromCamera: boolean): Promise<void> => {
    const { state, outbox } = this.chat
    const text = textNow(DirectMessageText)
    if (!this.isEnabled.peek()) return
    if (!state.peek()?.canSendImages) {
      VarnelToast.show(state.peek()?.restriction === 'unavailable' ? text.cannotSend : text.imagesRequireReply)
      return
    }
    const picture = await this.pick(fromCamera)
    if (!picture || this.chat.isClosed || !(await confirmPicture(picture)) || this.chat.isClosed) return
    this.isDrawerOpen.value = false
    void outbox.sendPicture(picture)
    this.sentCount.value++
  }

  toggleDrawer = (): void => {
    const isGoing = this.leaving !== undefined
    const wasOpen = this.closeDrawer() && !isGoing
    if (wasOpen || !this.isEnabled.peek()) return
    this.isDrawerOpen.value = true
    closeKeyboard()
  }

  /** The keyboard takes its place. Until that is there the drawer stays, or the field would sink and rise again. */
  leaveDrawerToKeyboard = (): void => {
    if (this.isDrawerOpen.peek()) this.leaving ??= setTimeout(this.closeDrawer, keyboardTime)
  }

  /** True when it was open. */
  closeDrawer = (): boolean => {
    clearTimeout(this.leaving)
    this.leaving = undefined
    const wasOpen = this.isDrawerOpen.peek()
    this.isDrawerOpen.value = false
    return wasOpen
  }

  private async pick(fromCamera: boolean) {
    const file = await (fromCamera ? takePicture() : pickFile(pictureEndings))
    if (!file) return null
    try {
      return await preparePicture(file, { longest: longestSide })
    } catch (thrown) {
      developerLog('DirectMessageChatController', '图片重新编码失败', asFailure(thrown))
      VarnelToast.show(textNow(DirectMessageText).imageUnsupported)
      return null
    }
  }

  private readonly clearNote = () => {
    this.note.value = null
  }

  private readonly explain = (trouble: SendingTrouble | null): void => {
    if (!trouble) return
    const { failure } = trouble
    const error = failure instanceof BackendApiError ? failure : null
    if (error?.isSessionExpired) return
    const code = error?.httpStatus === 403 && !lasting[error.code] && !passing[error.code] ? 'forbidden' : error?.code
    const words = lasting[code ?? '']
    if (words) this.note.value = () => words(textNow(DirectMessageText))
    else this.mention(trouble, error, passing[code ?? ''])
    // Something has changed between the two that this page doesn't know yet.
    if (error?.httpStatus === 403) void this.chat.askForNews()
  }

  /** What stays in the conversation, to be sent again, says so itself. */
  private mention(
    { isKept, isUnsure }: SendingTrouble,
    error: BackendApiError | null,
    words: ((text: Text) => string) | undefined,
  ): void {
    const text = textNow(DirectMessageText)
    if (error?.isRateLimited) VarnelToast.show(limitWords(text, error))
    else if (words) VarnelToast.show(words(text))
    else if (!isKept) VarnelToast.show(isUnsure ? textNow(VarnelSendingText).unsure : text.sendFailedRetryLater)
  }
}
