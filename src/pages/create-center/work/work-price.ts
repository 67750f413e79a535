import { computed, signal } from '@preact/signals'
import { readerCoinsApi } from '../../../api/coins/reader-coins-api'
import type { AuthorCoinPricing } from '../../../api/publishing/author-work'
import { Latest } from '../../../core/latest'
import { find } from '../../../core/registry'
import { BackendApiError } from '../../../net/backend-api-error'
import { type Sent, sendAgain } from '../../../net/sent'
import type { Failure } from '../../../platform/failure'
import { VarnelCreatorWorkDetailPageText } from '../../../text/groups/create-center/creator-work-detail-text'
import { textNow } from '../../../text/use-text'
import { type WorkCore, wordsOf } from './work-core'

/** What readers pay for a work, by the chapter or for all of it. */
export class WorkPrice {
  readonly price = signal<AuthorCoinPricing | null>(null)
  readonly isSaving = signal(false)
  private readonly loads: Latest

  constructor(private readonly core: WorkCore) {
    this.loads = new Latest(core.life)
    core.onLoaded(({ work }) => {
      if (!work.isCoinWork) return
      void this.loads.show(find(readerCoinsApi).pricing(work.workId), ({ chapterPriceCoins, workUnlockPriceCoins }) => {
        this.price.value = { chapterPriceCoins, workUnlockPriceCoins }
      })
    })
  }

  readonly canSet = computed(() => {
    const { canEdit, hasConflict, work } = this.core
    const isSold = work.value?.publicationStatus === 'published' && work.value.isCoinWork
    return canEdit.value && !hasConflict.value && isSold
  })

  /** A story that goes on is sold by the chapter only. */
  readonly canBeWhole = computed(() => this.core.work.value?.serializationStatus === 'completed')

  save = async (price: AuthorCoinPricing): Promise<Sent<AuthorCoinPricing> | null> => {
    if (!this.canSet.peek() || this.isSaving.peek()) return null
    this.isSaving.value = true
    const sent = await sendAgain(() => this.core.api.setCoinPricing(this.core.workId, price))
    if (sent.end === 'done') {
      this.loads.drop()
      this.price.value = sent.answer
      // The work has another version now, on which the next change is made.
      await this.core.reload()
    }
    this.isSaving.value = false
    return sent
  }
}

const isWholeRefused = (failure: Failure) =>
  failure instanceof BackendApiError &&
  failure.code === 'trial_configuration_invalid' &&
  failure.params.field === 'work_unlock_price_coins'

export function priceTrouble(sent: Exclude<Sent<unknown>, { readonly end: 'done' }>): string {
  const text = textNow(VarnelCreatorWorkDetailPageText)
  const { failure } = sent
  if (isWholeRefused(failure)) return text.coinPricingWholeNotAllowed
  if (failure instanceof BackendApiError && failure.httpStatus === 403) return text.coinPricingForbidden
  const hasWords = failure instanceof BackendApiError && failure.code === 'author_work_update_not_allowed'
  return sent.end === 'refused' && !hasWords ? text.coinPricingFailed : wordsOf(sent, text.coinPricingFailed)
}
