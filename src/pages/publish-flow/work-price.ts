import { computed, signal } from '@preact/signals'
import { type CoinPricing, coinPriceIn, coinPriceLabel } from '../../common/authoring/coin-price'
import { jsonString } from '../../core/json'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import type { PublishCore } from './publish-core'
import type { WorkRights } from './work-rights'
import type { WorkSorting } from './work-sorting'

/** What readers pay for a new work. */
export class WorkPrice {
  readonly monetization = signal<'free' | 'commercial'>('free')
  private readonly chosenPricing = signal<CoinPricing>('whole')
  readonly chapterPrice = signal('')
  readonly wholePrice = signal('')

  constructor(
    private readonly core: PublishCore,
    private readonly sorting: WorkSorting,
    private readonly rights: WorkRights,
  ) {
    core.keep({
      write: () => ({
        monetization: this.monetization.value,
        coin_pricing: this.chosenPricing.value,
        chapter_price_coins: this.chapterPrice.value,
        work_unlock_price_coins: this.wholePrice.value,
      }),
      read: (release) => {
        this.monetization.value = release.monetization === 'commercial' ? 'commercial' : 'free'
        this.chosenPricing.value = release.coin_pricing === 'chapter' ? 'chapter' : 'whole'
        this.chapterPrice.value = jsonString(release, 'chapter_price_coins')
        this.wholePrice.value = jsonString(release, 'work_unlock_price_coins')
      },
    })
  }

  /** A story that goes on is sold chapter by chapter. */
  readonly pricing = computed(() => (this.core.form.value === 'single' ? this.chosenPricing.value : 'chapter'))

  readonly canSell = computed(
    () => this.sorting.catalog.value?.bookCoinPublishingEnabled === true && !this.rights.isAttributed.value,
  )

  readonly isFree = computed(() => this.monetization.value === 'free' || this.rights.isAttributed.value)

  /** In coins; null for what isn't sold so. */
  readonly coins = computed(() => {
    const priced = (kind: CoinPricing, text: string) =>
      !this.isFree.value && this.pricing.value === kind ? Number(text.trim() || Number.NaN) : null
    return { chapter: priced('chapter', this.chapterPrice.value), whole: priced('whole', this.wholePrice.value) }
  })

  readonly problem = computed((): VarnelInlineError | null => {
    if (this.isFree.value) return null
    if (!this.canSell.value) return () => textNow(VarnelPublishFlowPageText).freeEditionRequired
    const kind = this.pricing.value
    const { value: typed } = kind === 'chapter' ? this.chapterPrice : this.wholePrice
    return coinPriceIn(typed, kind) === null ? () => coinPriceLabel(textNow(VarnelPublishFlowPageText), kind) : null
  })

  sell = (monetization: 'free' | 'commercial'): void => {
    if (monetization === 'commercial' && !this.canSell.peek()) return
    this.monetization.value = monetization
    if (monetization === 'free') return
    this.chapterPrice.value ||= '10'
    this.wholePrice.value ||= '99'
  }

  priceBy = (pricing: CoinPricing): void => {
    this.chosenPricing.value = pricing
  }
}
