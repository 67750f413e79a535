import { computed, signal } from '@preact/signals'
import type { CollectionMembership } from '../../api/collections/collection-detail'
import { ReaderCollectionApi } from '../../api/collections/reader-collection-api'
import { requireAccount } from '../../common/guest/guest-gate'
import { sentWords } from '../../common/sending/sent-words'
import { Latest } from '../../core/latest'
import { isGuest, presentAccount, sameAccount } from '../../core/present-account'
import { BackendApiError } from '../../net/backend-api-error'
import { sendAgain } from '../../net/sent'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { textNow } from '../../text/use-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { BooklistCore } from './booklist-core'

const closedCodes = ['collection_discussion_not_open', 'collection_discussion_closed']

const hasCode = (thrown: unknown, ...codes: readonly string[]) =>
  thrown instanceof BackendApiError && codes.includes(thrown.code)

/** The reader's place among those who talk about the booklist. */
export class BooklistMembership {
  /** Null until the server has said it, and for guests. */
  private readonly known = signal<CollectionMembership | null>(null)
  private readonly loads: Latest
  private account: string | null = null
  private isAsking = false
  readonly isJoining = signal(false)

  constructor(private readonly core: BooklistCore) {
    this.loads = new Latest(core.life)
    core.onLoad(() => this.load())
  }

  readonly canJoin = computed(
    () => this.known.value?.member === false && this.core.isOpen.value && !this.core.detail.value?.owned,
  )
  readonly mustJoin = computed(() => this.canJoin.value && this.known.value?.joinRequired === true)
  /** Whether it is clear if the reader is a member; a guest is none. */
  readonly isSettled = computed(() => this.known.value !== null || this.loads.failure.value !== null || isGuest())
  /** From 1; null for who is no member. */
  readonly level = computed(() => (this.known.value?.member ? (this.known.value.level ?? 1) : null))

  /** Asks, and joins. False when the reader would rather not, or the server refused. */
  join = async (): Promise<boolean> => {
    if (this.isAsking || this.isJoining.peek() || !this.canJoin.peek() || !requireAccount('collection')) return false
    this.isAsking = true
    const text = textNow(VarnelBooklistDetailPageText)
    const isRequired = this.mustJoin.peek()
    const agreed = await VarnelSheet.confirm({
      title: isRequired ? text.joinRequiredTitle : text.joinTitle,
      message: isRequired ? text.joinRequiredMessage : text.joinMessage,
      confirmLabel: text.joinConfirm,
      cancelLabel: text.joinCancel,
    }).finally(() => {
      this.isAsking = false
    })
    return agreed === true && !this.core.life.isClosed && this.canJoin.peek() && this.send()
  }

  /** Before the reader writes or likes: whoever must join first is asked to. */
  admit = async (): Promise<boolean> => !this.mustJoin.peek() || this.join()

  /**
   * Sends what only members may. When the server knows better than this device who has joined, the reader is asked to join,
   * and it is sent once more.
   */
  async speak<T>(send: () => Promise<T>): Promise<T> {
    try {
      return await send()
    } catch (thrown) {
      const mayTryAgain = hasCode(thrown, 'collection_discussion_join_required') && (await this.joinAfterRefusal())
      if (mayTryAgain) return send()
      this.followStatus(thrown)
      throw thrown
    }
  }

  /** Whoever has written something there is a member, also when this device didn't know. */
  learnFrom<T extends { readonly memberLevel: number | null }>(post: T): T {
    if (post.memberLevel !== null) this.become({ member: true, level: post.memberLevel, joinRequired: false })
    return post
  }

  private become(membership: CollectionMembership): void {
    const isNew = membership.member && this.known.peek()?.member !== true
    this.loads.drop()
    this.known.value = membership
    if (isNew) ReaderCollectionApi.joinedRevision.value++
  }

  /** The server refuses what the page offers: the discussion has been closed meanwhile. */
  private followStatus(thrown: unknown): void {
    const isGone = thrown instanceof BackendApiError && thrown.isGone
    if (isGone || hasCode(thrown, ...closedCodes)) void this.core.load()
  }

  private joinAfterRefusal(): Promise<boolean> {
    this.loads.drop()
    this.known.value = { level: null, ...this.known.peek(), member: false, joinRequired: true }
    return this.join()
  }

  private async send(): Promise<boolean> {
    const text = textNow(VarnelBooklistDetailPageText)
    const isSameAccount = sameAccount()
    this.isJoining.value = true
    const sent = await sendAgain(() => this.core.api.joinMembership(this.core.collectionId))
    this.isJoining.value = false
    if (this.core.life.isClosed || !isSameAccount()) return false
    if (sent.end === 'done') {
      this.become(sent.answer)
      if (sent.answer.member) VarnelToast.show(text.joined)
      return sent.answer.member
    }
    VarnelToast.show(sentWords(sent, text.joinFailed) ?? '')
    if (sent.end === 'unknown') this.load()
    this.followStatus(sent.failure)
    return false
  }

  private load(): void {
    const take = (membership: CollectionMembership) => {
      this.known.value = membership
    }
    if (this.account !== presentAccount()) this.known.value = null
    this.account = presentAccount()
    const read = this.core.api.membership(this.core.collectionId)
    if (isGuest()) this.loads.drop()
    // What is kept may be older than what the reader has done here.
    else void (this.known.peek() ? this.loads.run(read.ask, take) : this.loads.show(read, take))
  }
}
