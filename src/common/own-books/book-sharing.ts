import { batch, computed, type ReadonlySignal, signal } from '@preact/signals'
import {
  isUsableInvite,
  type PersonalLibraryShareInvite,
  type PersonalLibraryShares,
} from '../../api/own-books/library-sharing'
import { readerLibrarySharingApi } from '../../api/own-books/reader-library-sharing-api'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { BackendApiError } from '../../net/backend-api-error'
import { untilGone } from '../../net/sent'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import type { Failure } from '../../platform/failure'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { textNow } from '../../text/use-text'
import { Sending } from '../sending/sending'
import { personalLibrarySession } from './personal-library-session'

/** What the owner changes: a new code, one reader fewer, or nobody any more. */
type Change =
  | { readonly kind: 'invite'; readonly termsVersion: string | null }
  | { readonly kind: 'remove'; readonly shareId: string }
  | { readonly kind: 'stop' }

/** With whom the owner shares a book, and the code that lets others in. Only this device knows it, and only until it ends. */
export class BookSharingController extends PageController {
  private readonly library = find(personalLibrarySession)
  private readonly api = find(readerLibrarySharingApi)
  private readonly period = this.library.catalogue.generation.peek()
  private readonly loads = this.latest()
  private readonly known = signal<PersonalLibraryShares | null>(null)
  private readonly invite = signal<PersonalLibraryShareInvite | null>(null)
  private readonly hasStopped = signal(false)
  private readonly now = signal(new Date())
  private hasAgreed = false
  /** The owner looks at who reads along, not at the code. */
  readonly isManaging = signal(false)
  readonly sending = new Sending('BookSharingController', {
    send: (change: Change) => this.library.runBookRequest(this.bookId, () => this.apply(change)),
    failed: () => textNow(PersonalLibraryText).actionFailed,
  })

  constructor(
    readonly bookId: string,
    readonly title: string,
  ) {
    super()
    this.onClose(listenToLifecycle({ resumed: () => void this.load() }))
    this.watchExpiry()
    void this.load()
  }

  /** The book is gone, or is shared no more. */
  readonly isOver: ReadonlySignal<boolean> = computed(
    () =>
      this.hasStopped.value ||
      this.period !== this.library.catalogue.generation.value ||
      this.library.catalogue.isLost(this.bookId) ||
      !this.library.isSharingEnabled.value,
  )

  get shares(): ReadonlySignal<PersonalLibraryShares | null> {
    return this.known
  }

  get failure() {
    return this.loads.failure
  }

  get isLoading() {
    return this.loads.busy
  }

  /** The server lets this book be shared with nobody new. */
  readonly isRestricted = computed(
    () => this.known.value?.sharingBlocked === true || this.known.value?.sharingSuspended === true,
  )

  readonly placesLeft = computed(() => {
    const { maxRecipients = 0, recipients = [] } = this.known.value ?? {}
    return Math.max(0, maxRecipients - recipients.length)
  })

  /** Whether somebody could come in by the code that the server has now. */
  private readonly isOpen = computed(() => {
    const invite = this.known.value?.activeInvite
    return !this.isRestricted.value && this.placesLeft.value > 0 && !!invite && isUsableInvite(invite, this.now.value)
  })

  /** What a friend needs, as long as it works. */
  readonly code = computed(() => {
    const isSame = this.invite.value?.inviteId === this.known.value?.activeInvite?.inviteId
    return this.isOpen.value && isSame ? (this.invite.value?.code ?? null) : null
  })

  /** A code works that was made earlier or on another device, and can't be shown. */
  readonly hasHiddenCode = computed(() => this.isOpen.value && this.code.value === null)
  /** The code that was made here works no more. */
  readonly hasEnded = computed(() => this.invite.value !== null && this.code.value === null)

  /** The terms that the owner has still to agree to. */
  get pendingTerms(): string | null {
    const terms = this.library.catalogue.capabilities.peek()?.sharingTerms
    return terms && !terms.accepted && !this.hasAgreed ? terms.version || null : null
  }

  load = async (): Promise<void> => {
    if (this.isOver.peek()) return
    this.now.value = new Date()
    await this.loads.run(
      () => this.library.runBookRequest(this.bookId, () => this.api.shares(this.bookId).ask()),
      this.take,
    )
    this.noteEnd(this.failure.peek())
  }

  /** Somebody may have joined since. */
  manageReaders = (): void => {
    this.isManaging.value = true
    void this.load()
  }

  /** Makes a new code; the one before ends. Gives the version of newer terms when the owner has to agree to them first. */
  generate = async (termsVersion: string | null): Promise<string | null> => {
    const sent = await this.sending.run({ kind: 'invite', termsVersion })
    if (sent?.end === 'done' && termsVersion !== null) {
      this.hasAgreed = true
      void this.library.catalogue.loadCapabilities()
    }
    const failure = sent?.end === 'refused' ? sent.failure : null
    this.noteEnd(failure)
    const isAboutTerms =
      failure instanceof BackendApiError && failure.code === 'personal_library_sharing_consent_required'
    const version = isAboutTerms ? (failure.params.terms_version ?? '') : ''
    if (version === '' || version === termsVersion) {
      // The code before works no more, also when the answer got lost.
      if (!this.isOver.peek()) await this.load()
      return null
    }
    this.sending.error.value = null
    return version
  }

  /** The code, once the server has said that it still works. */
  confirmedCode = async (): Promise<string | null> => {
    const code = this.code.peek()
    await this.load()
    return this.failure.peek() === null && code === this.code.peek() ? code : null
  }

  /** True when they can read the book no more. */
  remove = async (shareId: string): Promise<boolean> =>
    (await this.sending.run({ kind: 'remove', shareId }))?.end === 'done'

  /** Takes the book back from all. */
  stop = async (): Promise<boolean> => {
    const sent = await this.sending.run({ kind: 'stop' })
    this.hasStopped.value = sent?.end === 'done'
    return this.hasStopped.peek()
  }

  private async apply(change: Change): Promise<void> {
    if (change.kind === 'stop') return this.take(await this.api.stopSharing(this.bookId))
    if (change.kind === 'remove') {
      await untilGone(() => this.api.revokeShare(this.bookId, change.shareId))()
      const { recipients = [] } = this.known.peek() ?? {}
      this.change({ recipients: recipients.filter(({ shareId }) => shareId !== change.shareId) })
    } else {
      const invite = await this.api.createShareInvite(this.bookId, change.termsVersion)
      batch(() => {
        this.invite.value = invite
        this.change({ activeInvite: invite, sharingEnabled: true })
      })
    }
  }

  /** Nobody may share any more. */
  private noteEnd(failure: Failure | null): void {
    const isEnd = failure instanceof BackendApiError && failure.code === 'personal_library_sharing_disabled'
    if (isEnd) this.hasStopped.value = true
  }

  private take = (shares: PersonalLibraryShares): void => {
    // Also from another device.
    this.hasStopped.value = this.known.peek()?.sharingEnabled === true && !shares.sharingEnabled
    this.known.value = shares
  }

  private change(changes: Partial<PersonalLibraryShares>): void {
    const shares = this.known.peek()
    if (shares) this.known.value = { ...shares, ...changes }
  }

  private watchExpiry(): void {
    let timer: ReturnType<typeof setTimeout> | undefined
    this.watch(
      () => this.known.value?.activeInvite?.expiresAt,
      (expiresAt) => {
        clearTimeout(timer)
        const left = expiresAt ? expiresAt.getTime() - Date.now() : 0
        const tick = () => {
          this.now.value = new Date()
        }
        // Later ones are noticed when the owner comes back to the app.
        if (left > 0 && left < 2 ** 31) timer = setTimeout(tick, left)
      },
    )
    this.onClose(() => clearTimeout(timer))
  }
}
