import { computed, effect, type ReadonlySignal, signal } from '@preact/signals'
import type { DirectMessage } from '../../api/messages/direct-message'
import type { DirectMessageSendResult, ReaderDirectMessageApi } from '../../api/messages/reader-direct-message-api'
import { developerLog } from '../../core/developer-log'
import { newUuidIdempotencyKey } from '../../core/idempotency-key'
import { Superseded } from '../../core/latest'
import { sameAccount } from '../../core/present-account'
import { BackendApiError } from '../../net/backend-api-error'
import { type Sent, sendAgain } from '../../net/sent'
import { askBeforeUnload } from '../../platform/app-lifecycle'
import type { Failure } from '../../platform/failure'
import type { PreparedPicture } from '../../platform/prepare-picture'
import type { DirectMessageHistory } from './direct-message-history'
import type { DirectMessagePictures } from './direct-message-pictures'

/** A message that the server hasn't confirmed: a text or a picture. */
export interface UnsentMessage {
  /** Sent with every try, so that the message arrives once. */
  readonly clientMessageId: string
  readonly text: string | null
  readonly picture: PreparedPicture | null
  /** The same picture, to be shown. */
  readonly shown: Blob | null
  readonly createdAt: Date
  readonly hasFailed: boolean
  /** The reader is not expected to be let through: until the server has said, the text stays where it was written. */
  readonly isStillTyped: boolean
}

/** Why a message didn't go out. */
export interface SendingTrouble {
  readonly failure: Failure
  /** It may have arrived all the same. */
  readonly isUnsure: boolean
  /** It stands in the conversation, to be sent again; otherwise in the field. */
  readonly isKept: boolean
}

/** What a session that ran out leaves to the next one of the same reader. */
export interface OutboxRest {
  readonly draft: string
  readonly texts: readonly UnsentMessage[]
}

const codeOf = (sent: Sent<unknown>) =>
  sent.end !== 'done' && sent.failure instanceof BackendApiError ? sent.failure.code : null

const isRefused = ({ end, failure }: Exclude<Sent<unknown>, { end: 'done' }>): boolean =>
  end === 'refused' && !(failure instanceof BackendApiError && (failure.isRateLimited || failure.isSessionExpired))

/** What the reader writes to somebody, until it has arrived there. Goes on sending when the conversation is closed. */
export class DirectMessageOutbox {
  /** What stands in the field. */
  readonly draft = signal('')
  private readonly waiting = signal<readonly UnsentMessage[]>([])
  /** The last thing that went wrong. */
  readonly trouble = signal<SendingTrouble | null>(null)
  private readonly imageIds = new Map<string, string>()
  /** Ends when the last message but one has had its turn: they arrive in the order in which they were written. */
  private line: Promise<unknown> = Promise.resolve()

  constructor(
    private readonly api: ReaderDirectMessageApi,
    private readonly peerUserId: string,
    private readonly history: DirectMessageHistory,
    private readonly pictures: DirectMessagePictures,
    { draft, texts }: OutboxRest = { draft: '', texts: [] },
  ) {
    this.draft.value = draft
    this.waiting.value = texts
    effect(() => this.settle(history.messages.value))
    // Nothing of it is written down on the device.
    const hasSomething = computed(() => this.waiting.value.length > 0 || this.draft.value.trim() !== '')
    effect(() => (hasSomething.value ? askBeforeUnload(() => true) : undefined))
  }

  /** The oldest first. */
  get messages(): ReadonlySignal<readonly UnsentMessage[]> {
    return this.waiting
  }

  get rest(): OutboxRest {
    const texts = this.waiting.peek().filter(({ text }) => text !== null)
    return { draft: this.draft.peek(), texts: texts.map((message) => ({ ...message, hasFailed: true })) }
  }

  /** For another account, which is to find nothing here. */
  clear(): void {
    this.draft.value = ''
    this.waiting.value = []
  }

  sendText = (text: string): Promise<void> => {
    const tried = this.waiting.peek().find((message) => message.isStillTyped && message.text === text)
    // The reader has changed what got no answer: it stands nowhere any more.
    for (const message of this.waiting.peek()) {
      if (message.isStillTyped && message.hasFailed && message !== tried) this.remove(message)
    }
    const isStillTyped = tried !== undefined || !this.history.state.peek()?.canSend
    if (!isStillTyped) this.draft.value = ''
    return this.deliver(tried ?? this.add({ text, picture: null, isStillTyped }))
  }

  sendPicture = (picture: PreparedPicture): Promise<void> =>
    this.deliver(this.add({ text: null, picture, isStillTyped: false }))

  retry = async (message: UnsentMessage): Promise<void> => {
    if (this.find(message)?.hasFailed) await this.deliver(message)
  }

  /** Gives up one that has failed. */
  discard = (message: UnsentMessage): void => {
    if (this.find(message)?.hasFailed) this.remove(message)
  }

  private add(content: Pick<UnsentMessage, 'text' | 'picture' | 'isStillTyped'>): UnsentMessage {
    const shown = content.picture && new Blob([content.picture.bytes])
    const clientMessageId = newUuidIdempotencyKey()
    const message = { ...content, shown, clientMessageId, createdAt: new Date(), hasFailed: false }
    this.waiting.value = [...this.waiting.peek(), message]
    return message
  }

  private async deliver(message: UnsentMessage): Promise<void> {
    const isSameAccount = sameAccount()
    this.mark(message, false)
    const sent = await this.send(message)
    if (!isSameAccount()) return
    if (sent.end === 'done') this.history.accept(sent.answer)
    // It may have arrived although no answer came.
    else if (this.find(message)) this.explain(message, sent)
  }

  private explain(message: UnsentMessage, sent: Exclude<Sent<unknown>, { end: 'done' }>): void {
    const { failure } = sent
    developerLog('DirectMessageOutbox', '发送失败', failure)
    const isWaiting = !isRefused(sent) || !this.takeBack(message, sent)
    if (isWaiting) this.mark(message, true)
    this.trouble.value = { failure, isUnsure: sent.end === 'unknown', isKept: isWaiting && !message.isStillTyped }
  }

  /** Gives a refused text back to the field it came from. False where there is no room for it. */
  private takeBack(message: UnsentMessage, sent: Sent<unknown>): boolean {
    if (message.picture && codeOf(sent) === 'dm_image_invalid') return false
    if (message.text !== null && !message.isStillTyped) {
      if (this.draft.peek().trim() !== '') return false
      this.draft.value = message.text
    }
    this.remove(message)
    return true
  }

  private async send(message: UnsentMessage): Promise<Sent<DirectMessageSendResult>> {
    const { picture, text, clientMessageId } = message
    if (!picture)
      return this.inLine(message, () => this.api.send(this.peerUserId, clientMessageId, { text: text ?? '' }))
    const first = await this.sendUploaded(message, picture)
    // The server may have dropped it since it was uploaded.
    const isWantedAgain = codeOf(first) === 'dm_image_invalid' && this.find(message)
    return isWantedAgain ? this.sendUploaded(message, picture) : first
  }

  private async sendUploaded(
    message: UnsentMessage,
    { bytes }: PreparedPicture,
  ): Promise<Sent<DirectMessageSendResult>> {
    const { clientMessageId: id, shown } = message
    if (!this.imageIds.has(id)) {
      const uploaded = await sendAgain(() => this.api.uploadImage(this.peerUserId, bytes))
      if (uploaded.end !== 'done') return uploaded
      this.imageIds.set(id, uploaded.answer)
      if (shown) this.pictures.keep(uploaded.answer, shown)
    }
    const imageId = this.imageIds.get(id)!
    const sent = await this.inLine(message, () => this.api.send(this.peerUserId, id, { imageId }))
    if (codeOf(sent) === 'dm_image_invalid') this.imageIds.delete(id)
    return sent
  }

  /** One that is gone by its turn has arrived, or was left by an account that the next one must not speak for. */
  private inLine<T>(message: UnsentMessage, write: () => Promise<T>): Promise<Sent<T>> {
    const turn = this.line.then((): Promise<Sent<T>> | Sent<T> =>
      this.find(message) ? sendAgain(write) : { end: 'unknown', failure: new Superseded() },
    )
    this.line = turn.catch(() => {})
    return turn
  }

  /** What has come back from the server is no longer on its way. */
  private settle(arrived: readonly DirectMessage[]): void {
    const ids = new Set(arrived.map(({ clientMessageId }) => clientMessageId))
    for (const message of this.waiting.peek()) {
      if (!ids.has(message.clientMessageId)) continue
      if (message.isStillTyped && this.draft.peek().trim() === message.text) this.draft.value = ''
      this.remove(message)
    }
  }

  private find = ({ clientMessageId }: UnsentMessage) =>
    this.waiting.peek().find((message) => message.clientMessageId === clientMessageId)

  private mark({ clientMessageId }: UnsentMessage, hasFailed: boolean): void {
    this.waiting.value = this.waiting
      .peek()
      .map((message) => (message.clientMessageId === clientMessageId ? { ...message, hasFailed } : message))
  }

  private remove({ clientMessageId }: UnsentMessage): void {
    this.imageIds.delete(clientMessageId)
    this.waiting.value = this.waiting.peek().filter((message) => message.clientMessageId !== clientMessageId)
  }
}
