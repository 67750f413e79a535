import { computed, type ReadonlySignal, signal } from '@preact/signals'
import type { CoinWorkPricing, ReaderCreditWallet } from '../../api/coins/coins'
import { readerCoinsApi, readerCreditApi } from '../../api/coins/reader-coins-api'
import { ageBandFlow } from '../../common/age-band/age-band-flow'
import { coinUnlocks } from '../../common/coins/coin-unlocks'
import { walletRevision } from '../../common/coins/wallet-revision'
import { Latest } from '../../core/latest'
import { isGuest } from '../../core/present-account'
import { find } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'
import type { Failure } from '../../platform/failure'
import { VarnelCoinRechargePageText } from '../../text/groups/wallet/coin-recharge-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { ReaderCore } from './reader-core'
import type { ReaderOpening } from './reader-opening'
import { readerSpotOfTrial } from './trial-spot'

interface Quote {
  readonly pricing: CoinWorkPricing
  readonly wallet: ReaderCreditWallet
  /** Asked only where there is nothing to buy: minors are offered nothing. */
  readonly isConfirmedAdult: boolean | null
}

/** Opens a closed chapter, or the whole work, for coins. */
export class ReaderCoins {
  private readonly api = find(readerCoinsApi)
  private readonly credit = find(readerCreditApi)
  private readonly unlocks = find(coinUnlocks)
  private readonly quoteSignal = signal<Quote | null>(null)
  private readonly unlocking = signal(false)
  private readonly unlockFailure = signal<Failure | null>(null)

  /** The closed chapter that the reader has run into. */
  readonly target: ReadonlySignal<string | null> = computed(() => {
    const barrier = this.core.barrier.value
    if (!barrier || isGuest()) return null
    const { chapter, directory } = this.core
    return barrier.chapterId ?? directory.lockedBehind(chapter.value?.chapterId)?.chapterId ?? null
  })
  private readonly loads: Latest

  /** An earlier purchase for this work of which nobody knows yet whether it was made. */
  readonly isChecking = computed(() => this.unlocks.openFor(this.core.workId) !== null)

  constructor(
    private readonly core: ReaderCore,
    private readonly opening: ReaderOpening,
  ) {
    this.loads = new Latest(core, () => this.target.value)
    core.watch(
      () => this.target.value,
      () => {
        this.quoteSignal.value = null
        this.unlockFailure.value = null
        void this.loadQuote()
      },
    )
    core.watch(() => this.isChecking.value, this.lookAgain)
    // The reader may have bought coins meanwhile.
    core.watch(
      () => walletRevision.value,
      () => {
        if (this.unlocking.peek()) return
        this.unlockFailure.value = null
        void this.loadQuote()
      },
    )
    core.onClear(() => {
      this.quoteSignal.value = null
      this.unlocking.value = false
      this.unlockFailure.value = null
    })
  }

  get quote(): ReadonlySignal<Quote | null> {
    return this.quoteSignal
  }

  get isLoading(): ReadonlySignal<boolean> {
    return this.loads.busy
  }

  get quoteFailure(): ReadonlySignal<Failure | null> {
    return this.loads.failure
  }

  get isUnlocking(): ReadonlySignal<boolean> {
    return this.unlocking
  }

  /** Why the last purchase didn't come about. */
  get failure(): ReadonlySignal<Failure | null> {
    return this.unlockFailure
  }

  /** Neither the chapter nor the work can be bought. */
  readonly isNothingForSale = computed(() => {
    const quote = this.quoteSignal.value
    return quote !== null && hasNoPrice(quote.pricing)
  })

  loadQuote = async (): Promise<void> => {
    const chapterId = this.target.peek()
    if (chapterId === null) return this.loads.drop()
    const ask = async () => {
      const questions = [this.api.pricing(this.core.workId, chapterId).ask(), this.credit.wallet().ask()] as const
      const [pricing, wallet] = await Promise.all(questions)
      const flow = find(ageBandFlow)
      const isConfirmedAdult = hasNoPrice(pricing) ? await flow.confirmAdultForCoins({ prompt: false }) : null
      return { pricing, wallet, isConfirmedAdult }
    }
    await this.loads.run(ask, (quote) => {
      this.quoteSignal.value = quote
    })
  }

  /** Pays the price that the reader has seen and agreed to. */
  unlock = async (price: number, isWholeWork: boolean): Promise<void> => {
    const [chapterId, quote] = [this.target.peek(), this.quoteSignal.peek()]
    const present = isWholeWork ? quote?.pricing.workUnlockPriceCoins : quote?.pricing.chapterPriceCoins
    const mayPay = quote && !quote.wallet.spendingFrozen && quote.wallet.balance >= price
    if (!chapterId || !mayPay || present !== price || this.unlocking.peek() || this.isChecking.peek()) return
    const { workId } = this.core
    const what = isWholeWork ? { workId } : { workId, chapterId }
    const isCurrent = this.core.guard()
    this.unlocking.value = true
    this.unlockFailure.value = null
    const sent = await this.unlocks.run(workId, { ...what, expectedPriceCoins: price })
    if (!isCurrent()) return
    if (sent?.end === 'done') return this.openUnlocked(chapterId)
    this.unlocking.value = false
    if (sent?.end !== 'refused') return
    this.unlockFailure.value = sent.failure
    await this.answerRefusal(sent.failure)
  }

  /** What was open for a while has ended, one way or the other. */
  private readonly lookAgain = (isChecking: boolean) => {
    const chapterId = this.target.peek()
    if (isChecking || this.unlocking.peek() || chapterId === null) return
    void this.loadQuote()
    void this.openUnlocked(chapterId)
  }

  /** Coins are for adults. */
  confirmAdult = async (): Promise<void> => {
    const isCurrent = this.core.guard()
    if (this.unlocking.peek() || !(await find(ageBandFlow).confirmAdultForCoins()) || !isCurrent()) return
    this.unlockFailure.value = null
    await this.loadQuote()
  }

  private async answerRefusal(failure: Failure): Promise<void> {
    const code = failure instanceof BackendApiError ? failure.code : ''
    if (code === 'coin_payment_adult_required') await this.confirmAdult()
    else if (isShortOfCoins(failure) || code === 'coin_price_changed') await this.loadQuote()
  }

  /** The chapter opens where the preview had stopped, if it stopped in there. */
  private async openUnlocked(chapterId: string): Promise<void> {
    const next = this.core.pages.chapters.peek().at(-1)?.item.nextAnchor
    const spot = next?.chapterId === chapterId ? readerSpotOfTrial(next) : 'start'
    this.core.wanted = { chapterId, spot }
    await this.opening.open({ freshDirectory: true })
    if (this.core.chapter.peek()?.chapterId === chapterId) {
      VarnelToast.show(textNow(VarnelCoinRechargePageText).unlockSuccess)
    }
  }
}

const hasNoPrice = ({ chapterPriceCoins, workUnlocked, workUnlockPriceCoins }: CoinWorkPricing): boolean =>
  chapterPriceCoins === null && (workUnlocked || workUnlockPriceCoins === null)

export const isShortOfCoins = (failure: Failure | null): boolean =>
  failure instanceof BackendApiError && ['insufficient_coins', 'insufficient_credits'].includes(failure.code)
