import { computed, type ReadonlySignal, type Signal, signal } from '@preact/signals'
import type { ContentReport, ReportReason } from '../../api/safety/content-report'
import { readerSafetyApi } from '../../api/safety/reader-safety-api'
import type { SafetyTarget } from '../../api/safety/safety-target'
import { returnToMainPage } from '../../common/guest/guest-navigation'
import { typedText } from '../../common/sending/typed-text'
import { find, findExisting } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { PageController } from '../../navigation/page-controller'
import { BackendApiError } from '../../net/backend-api-error'
import { responseCache } from '../../net/response-cache'
import { type Sent, sendAgain, sendOnce } from '../../net/sent'
import type { Failure } from '../../platform/failure'
import { ContentTextLimits } from '../../text/content-text-limits'
import { SafetyText } from '../../text/groups/account/safety-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'

export const maxDetailsLength = 2000

/** What is being sent: the report, or a change to the block of one user. */
type Sending = 'report' | { readonly blockOf: string }

/** Reports something or someone, blocks its author, and shows what the reader has reported and blocked so far. */
export class SafetyController extends PageController {
  readonly reason = signal<ReportReason | null>(null)
  readonly details: Signal<string>
  readonly reports = signal<readonly ContentReport[]>([])
  readonly blockedUserIds = signal<readonly string[]>([])
  readonly isLoading = signal(true)
  /** Until then nobody can say that there are no reports and no blocked users. */
  readonly hasLoaded = signal(false)
  readonly sending = signal<Sending | null>(null)
  /** Whether the reader's report of the target is still being looked at. */
  readonly alreadyReported = signal(false)
  /** Nobody knows whether the last report or block arrived; nothing more is sent until the records tell. */
  readonly isUncertain = signal(false)
  readonly error = signal<VarnelInlineError | null>(null)
  readonly canSubmit: ReadonlySignal<boolean>
  readonly canBlock: ReadonlySignal<boolean>
  private readonly api = find(readerSafetyApi)
  private readonly storage = find(localStorageService)
  private readonly loads = this.latest()
  private readonly userId: string | null

  constructor(readonly target: SafetyTarget | null) {
    super()
    this.userId = this.storage.userId
    this.details = target ? typedText(`report.${target.type}.${target.targetId}`) : signal('')
    this.canBlock = computed(() => !this.isLoading.value && !this.sending.value && !this.isUncertain.value)
    this.canSubmit = computed(
      () =>
        this.canBlock.value &&
        this.target?.isSelfOf(this.userId) === false &&
        this.reason.value !== null &&
        !this.alreadyReported.value &&
        ContentTextLimits.fits(this.details.value, maxDetailsLength),
    )
  }

  protected override onReady(): void {
    void this.loadRecords()
  }

  /** Whom a block would concern; null when that is nobody, or the reader. */
  get blockableUserId(): string | null {
    const userId = this.target?.userId
    return userId && userId !== this.userId ? userId : null
  }

  get isReporting(): boolean {
    return this.sending.value === 'report'
  }

  isChangingBlockOf = (userId: string): boolean => {
    const sending = this.sending.value
    return typeof sending === 'object' && sending?.blockOf === userId
  }

  isBlocked = (userId: string): boolean => this.blockedUserIds.value.includes(userId)

  loadRecords = async () => {
    if (this.loads.busy.peek() || this.sending.peek()) return
    this.isLoading.value = true
    this.error.value = null
    if (this.isSameReader) {
      const ask = () => Promise.all([this.api.reports().ask(), this.api.blockedUsers().ask()])
      await this.loads.run(ask, this.takeRecords)
    }
    const failure = this.loads.failure.peek()
    if (failure) this.error.value = explain(failure)
    this.isLoading.value = false
  }

  submit = async () => {
    const { target } = this
    const reason = this.reason.peek()
    if (!target || !reason || !this.canSubmit.peek()) return
    const sent = await this.send('report', () => sendOnce(() => this.api.report(target, reason, this.details.peek())))
    if (sent?.end === 'done') {
      const report = sent.answer
      this.alreadyReported.value = true
      this.reports.value = [report, ...this.reports.peek().filter(({ reportId }) => reportId !== report.reportId)]
    }
    if (this.alreadyReported.peek()) this.details.value = ''
    else if (sent?.end === 'unknown') this.tellFailure(sent.failure)
  }

  setBlocked = async (userId: string, blocked: boolean) => {
    if (userId === this.userId || !this.canBlock.peek()) return
    const sent = await this.send({ blockOf: userId }, () => sendAgain(() => this.api.setBlocked(userId, blocked)))
    if (sent?.end === 'done') {
      const others = this.blockedUserIds.peek().filter((id) => id !== userId)
      this.blockedUserIds.value = blocked ? [...others, userId] : others
    }
    if (this.isBlocked(userId) !== blocked) {
      if (sent?.end === 'unknown') this.tellFailure(sent.failure)
    } else if (blocked && sent) returnToMainAfterBlock()
  }

  private takeRecords = ([reports, blockedUserIds]: [readonly ContentReport[], readonly string[]]) => {
    this.reports.value = reports
    this.blockedUserIds.value = blockedUserIds
    this.alreadyReported.value = reports.some((report) => report.isOpen && this.isOfTarget(report))
    this.isUncertain.value = false
    this.hasLoaded.value = true
  }

  /** Null when somebody else has signed in. Without an answer the records are asked whether it has arrived. */
  private async send<T>(sending: Sending, write: () => Promise<Sent<T>>): Promise<Sent<T> | null> {
    if (!this.isSameReader) return null
    this.sending.value = sending
    this.error.value = null
    const sent = await write()
    if (!this.isSameReader) return null
    this.isUncertain.value = sent.end === 'unknown'
    this.sending.value = null
    if (sent.end === 'refused') this.tellFailure(sent.failure)
    if (sent.end === 'unknown') await this.loadRecords()
    return this.isSameReader ? sent : null
  }

  /** As long as the records can't be had, they say why. */
  private tellFailure(failure: Failure): void {
    this.error.value ??= explain(failure)
  }

  private get isSameReader(): boolean {
    return !this.isClosed && this.userId !== null && this.userId === this.storage.userId
  }

  private isOfTarget({ target }: ContentReport): boolean {
    return target.type === this.target?.type && target.targetId === this.target.targetId
  }
}

const explain = (failure: Failure): VarnelInlineError =>
  failure instanceof BackendApiError ? failure.message : () => textNow(SafetyText).failed

/** Pages below may still show what the blocked user wrote, and so may answers that the device has kept. */
function returnToMainAfterBlock(): void {
  findExisting(responseCache)?.clear()
  returnToMainPage()
}
