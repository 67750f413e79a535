import { computed, type ReadonlySignal, signal } from '@preact/signals'
import type { AuthorWork, AuthorWorkDetail } from '../../../api/publishing/author-work'
import { type AuthorWorkChanges, authorWorkApi } from '../../../api/publishing/author-work-api'
import { Latest } from '../../../core/latest'
import { find } from '../../../core/registry'
import type { PageController } from '../../../navigation/page-controller'
import { BackendApiError, backendMessageOr } from '../../../net/backend-api-error'
import { httpUtil } from '../../../net/http-util'
import { type Sent, sendAgain } from '../../../net/sent'
import type { Failure } from '../../../platform/failure'
import { VarnelSendingText } from '../../../text/groups/app/sending-text'
import { textNow } from '../../../text/use-text'
import { VarnelSupportedLanguage } from '../../../ui/language/supported-language'
import { VarnelToast } from '../../../ui/toast/varnel-toast'

type NotDone = Exclude<Sent<unknown>, { readonly end: 'done' }>

/** What the author has to hear of something that wasn't done. */
export const wordsOf = ({ end, failure }: NotDone, failed: string): string =>
  end === 'unknown' ? textNow(VarnelSendingText).unsure : backendMessageOr(failure, failed)

/** Says how something ended that the author asked for; nothing where nothing was sent. */
export function tellSent(sent: Sent<unknown> | null, done: string, failed: string): void {
  if (sent) VarnelToast.show(sent.end === 'done' ? done : wordsOf(sent, failed))
}

/** "CN" and "zh-Hans" are one language. */
export const isSameLocale = (a: string | null, b: string | null): boolean =>
  a === b ||
  (a !== null && b !== null && VarnelSupportedLanguage.fromLocale(a) === VarnelSupportedLanguage.fromLocale(b))

/** The server wants a price for each chapter first. */
export const lacksChapterPrice = (failure: Failure): boolean =>
  failure instanceof BackendApiError &&
  failure.code === 'trial_configuration_invalid' &&
  failure.params.field === 'chapter_price_coins'

const isOutdated = (failure: Failure): boolean =>
  failure instanceof BackendApiError && failure.httpStatus === 409 && !lacksChapterPrice(failure)

const holds = (work: AuthorWork, changes: AuthorWorkChanges): boolean =>
  (changes.title === undefined || changes.title === work.title) &&
  (changes.creatorSummary === undefined || changes.creatorSummary === work.creatorSummary.trim()) &&
  (changes.sourceLocale === undefined || isSameLocale(changes.sourceLocale, work.sourceLocale)) &&
  (changes.serializationStatus === undefined || changes.serializationStatus === work.serializationStatus)

/**
 * One open work of the author's own: as the server has it, and the two ways to change it. Every matter around it (its facts,
 * chapters, price ...) is a class of its own that is given the core.
 */
export class WorkCore {
  readonly api = find(authorWorkApi)
  private readonly loads: Latest
  private readonly known = signal<AuthorWorkDetail | null>(null)
  private readonly changedElsewhere = signal(false)
  private readonly followers: ((detail: AuthorWorkDetail) => void)[] = []
  /** Something is done with the chapters: one thing at a time. */
  readonly isBusy = signal(false)

  constructor(
    /** Of the page that shows it. */
    readonly life: PageController,
    readonly workId: string,
  ) {
    this.loads = new Latest(life)
  }

  /** Stays when a later load fails. */
  readonly detail: ReadonlySignal<AuthorWorkDetail | null> = this.known
  readonly work = computed(() => this.known.value?.work ?? null)
  readonly chapters = computed(() => this.known.value?.chapters ?? [])
  /** Why there is nothing to show. */
  readonly failure = computed(() => (this.known.value || this.loads.busy.value ? null : this.loads.failure.value))

  /** Another device has changed the work: nothing more is written before the author has seen it. */
  readonly hasConflict: ReadonlySignal<boolean> = this.changedElsewhere

  allows = (action: string): boolean => this.work.value?.allowedActions.includes(action) ?? false

  readonly canEdit = computed(() => {
    const work = this.work.value
    return work !== null && work.rowVersion !== null && work.publicationStatus !== null && this.allows('edit_metadata')
  })

  /** Runs `follow` with everything that the server says of the work. */
  onLoaded(follow: (detail: AuthorWorkDetail) => void): void {
    this.followers.push(follow)
  }

  /** Shows what the device has kept, and asks the server whatever that is: nobody may write over what they don't see. */
  load = async (): Promise<void> => {
    const kept = this.known.peek() ? null : this.api.detail(this.workId).kept()
    if (kept) this.known.value = kept.value
    await this.reload()
  }

  /** False when the server didn't tell; then the page stays as it is, or shows what the device has kept. */
  reload = async (): Promise<boolean> => {
    await this.loads.run(this.api.detail(this.workId).ask, this.take)
    return this.loads.failure.peek() === null && find(httpUtil).offlineSince.peek() === null
  }

  /** Another order, as long as the server hasn't told its own. */
  showChapters(chapters: AuthorWorkDetail['chapters']): void {
    const detail = this.known.peek()
    if (detail) this.known.value = { ...detail, chapters }
  }

  tellConflict(): void {
    this.changedElsewhere.value = true
  }

  /** The author has looked at it. False when the work couldn't be read again. */
  acceptConflict = async (): Promise<boolean> => {
    this.changedElsewhere.value = false
    const isRead = await this.reload()
    if (!isRead) this.changedElsewhere.value = true
    return isRead
  }

  /** Changes what the work says of itself. Whatever the answer is, the work is looked at before anything is called undone. */
  async change(changes: AuthorWorkChanges): Promise<Sent<unknown>> {
    const version = this.work.peek()?.rowVersion ?? 0
    const sent = await sendAgain(() => this.api.updateWork(this.workId, version, changes))
    if (sent.end === 'done') {
      this.loads.drop()
      this.take({ work: sent.answer, chapters: this.chapters.peek() })
      return sent
    }
    return this.settle(sent, ({ work }) => holds(work, changes))
  }

  /** Has something done with the work, and shows how it stands then. */
  async command(
    write: () => Promise<unknown>,
    hasHappened: (detail: AuthorWorkDetail) => boolean,
  ): Promise<Sent<unknown>> {
    return this.settle(await sendAgain(write), hasHappened)
  }

  private async settle(
    sent: Sent<unknown>,
    hasHappened: (detail: AuthorWorkDetail) => boolean,
  ): Promise<Sent<unknown>> {
    const isRead = await this.reload()
    if (sent.end === 'done') return sent
    const detail = this.known.peek()
    if (isRead && detail && hasHappened(detail)) return { end: 'done', answer: null }
    if (isOutdated(sent.failure)) this.tellConflict()
    return sent
  }

  private take = (detail: AuthorWorkDetail): void => {
    this.known.value = detail
    for (const follow of this.followers) follow(detail)
  }
}
