import { computed, signal, untracked } from '@preact/signals'
import { allowsTip, type CoinTipResult, type CoinWorkPricing, type ReaderCreditWallet } from '../../api/coins/coins'
import { readerCoinsApi, readerCreditApi } from '../../api/coins/reader-coins-api'
import { presentAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { BackendApiError } from '../../net/backend-api-error'
import type { Failure } from '../../platform/failure'
import { ContentTextLimits } from '../../text/content-text-limits'
import { ageBandFlow } from '../age-band/age-band-flow'
import { coinTips } from './coin-tips'
import type { TipWork } from './tippable-works'
import { walletRevision } from './wallet-revision'

export const maxTipMessageLength = 200

interface Quote {
  readonly pricing: CoinWorkPricing
  readonly wallet: ReaderCreditWallet
}

/** Giving coins to the author of one of some works. */
export class CoinTipController extends PageController {
  private readonly api = find(readerCoinsApi)
  private readonly credit = find(readerCreditApi)
  private readonly loads = this.latest(() => this.selected.value)
  readonly selected
  /** As typed; digits only. */
  readonly amountText = signal('')
  readonly message = signal('')
  readonly quote = signal<Quote | null>(null)
  readonly isSending = signal(false)
  private readonly tips = find(coinTips)
  /** A tip for this work of which nobody knows yet whether it has arrived. */
  readonly isChecking = computed(() => !this.isSending.value && this.tips.openFor(this.selected.value.workId) !== null)
  /** Why the last tip didn't come about. */
  readonly failure = signal<Failure | null>(null)

  /** The first of the works is chosen. */
  constructor(readonly works: readonly TipWork[]) {
    super()
    this.selected = signal(works[0]!)
    this.watch(
      () => this.amountText.value,
      () => {
        this.failure.value = null
      },
    )
    // The server may have refused the message. Other words don't bring more coins.
    this.watch(
      () => this.message.value,
      () => {
        if (!this.isShort.peek()) this.failure.value = null
      },
    )
    this.watch(
      () => this.selected.value,
      () => {
        this.quote.value = null
        this.failure.value = null
        void this.load()
      },
    )
    this.watch(
      () => this.isChecking.value,
      (isChecking) => {
        if (isChecking || this.isSending.peek()) return
        // Another tip is another wish.
        this.amountText.value = ''
        this.message.value = ''
        void this.load()
      },
    )
    this.watch(
      () => walletRevision.value,
      () => {
        if (this.isSending.peek()) return
        // What the server has refused for want of coins may be possible by now.
        this.failure.value = null
        void this.load()
      },
    )
    void this.load()
  }

  get isLoading() {
    return this.loads.busy
  }

  private readonly account = untracked(presentAccount)
  /** Another account has signed in, or none: these aren't its coins. */
  readonly isOver = computed(() => presentAccount() !== this.account)
  readonly amount = computed(() => Number(this.amountText.value))
  readonly isAllowed = computed(() => {
    const quote = this.quote.value
    return quote !== null && allowsTip(quote.pricing, this.amount.value)
  })
  readonly isFrozen = computed(
    () => this.quote.value?.wallet.spendingFrozen === true || this.failureCode() === 'coin_spending_frozen',
  )
  /** Not all coins can be given on, so that the balance doesn't tell. */
  readonly isShort = computed(() => {
    const isRefused = this.failureCode() === 'insufficient_tippable_coins'
    return isRefused || (this.isAllowed.value && (this.quote.value?.wallet.tippableCoins ?? 0) < this.amount.value)
  })
  readonly canSend = computed(() => {
    const isMessageFit = ContentTextLimits.fits(this.message.value, maxTipMessageLength)
    const isPossible = this.quote.value?.pricing.tipAvailable === true && !this.isFrozen.value && !this.isShort.value
    return isPossible && this.isAllowed.value && isMessageFit && !this.isSending.value && !this.isChecking.value
  })

  load = (): Promise<void> => {
    const { workId } = this.selected.peek()
    const ask = async () => {
      const [pricing, wallet] = await Promise.all([this.api.pricing(workId).ask(), this.credit.wallet().ask()])
      return { pricing, wallet }
    }
    return this.loads.run(ask, (quote) => {
      this.quote.value = quote
    })
  }

  /** Null when nothing was given, of which `failure` says why, and when the sheet has closed for another account. */
  send = async (): Promise<CoinTipResult | null> => {
    if (!this.canSend.peek()) return null
    const tip = {
      workId: this.selected.peek().workId,
      amountCoins: this.amount.peek(),
      message: this.message.peek().trim(),
    }
    this.isSending.value = true
    this.failure.value = null
    const sent = await this.tips.run(tip.workId, tip)
    this.isSending.value = false
    if (this.isClosed) return null
    if (sent?.end === 'done') return sent.answer
    if (sent?.end === 'refused') this.explain(sent.failure)
    return null
  }

  private explain(failure: Failure): void {
    this.failure.value = failure
    if (this.failureCode() === 'coin_payment_adult_required') void this.confirmAdult()
    // The purse isn't what it was when the sheet opened.
    if (this.isFrozen.peek() || this.isShort.peek()) void this.load()
  }

  /** Coins are for adults. */
  private async confirmAdult(): Promise<void> {
    if (!(await find(ageBandFlow).confirmAdultForCoins()) || this.isClosed) return
    this.failure.value = null
    await this.load()
  }

  private failureCode(): string {
    const failure = this.failure.value
    return failure instanceof BackendApiError ? failure.code : ''
  }
}
