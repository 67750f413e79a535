import { computed, signal } from '@preact/signals'
import { readerSafetyApi } from '../../api/safety/reader-safety-api'
import type { FeedbackArgs } from '../../common/route-arguments/routes'
import { developerLog } from '../../core/developer-log'
import { newUuidIdempotencyKey } from '../../core/idempotency-key'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { backendMessageOr } from '../../net/backend-api-error'
import { asFailure } from '../../platform/failure'
import { ContentTextLimits } from '../../text/content-text-limits'
import { VarnelFeedbackPageText } from '../../text/groups/profile/feedback-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'

export const feedbackCategories = ['general', 'bug', 'content', 'translation', 'account', 'other'] as const
type FeedbackCategory = (typeof feedbackCategories)[number]

export const longestMessage = 4000
export const longestAddress = 254

/** A message to those who make the app. */
export class FeedbackController extends PageController {
  readonly category = signal<FeedbackCategory>('general')
  readonly body = signal('')
  readonly email = signal('')
  readonly isSending = signal(false)
  readonly error = signal<VarnelInlineError | null>(null)
  /** Belongs to one message: whoever sends it again after a lost answer has still written once. */
  private idempotencyKey: string | null = null

  constructor(args?: FeedbackArgs) {
    super()
    if (args) {
      this.category.value = args.category
      this.body.value = [...(args.message ?? '')].slice(0, longestMessage).join('')
    }
    this.watch(
      () => JSON.stringify([this.category.value, this.body.value, this.email.value]),
      () => {
        this.idempotencyKey = null
        this.error.value = null
      },
    )
  }

  readonly canSubmit = computed(
    () =>
      !this.isSending.value &&
      this.body.value.trim() !== '' &&
      ContentTextLimits.fits(this.body.value, longestMessage) &&
      ContentTextLimits.fits(this.email.value, longestAddress),
  )

  /** True when the server took the message. */
  submit = async (): Promise<boolean> => {
    if (!this.canSubmit.peek()) return false
    this.isSending.value = true
    this.error.value = null
    this.idempotencyKey ??= newUuidIdempotencyKey()
    try {
      await find(readerSafetyApi).submitFeedback({
        category: this.category.peek(),
        body: this.body.peek().trim(),
        contactEmail: this.email.peek().trim(),
        idempotencyKey: this.idempotencyKey,
      })
      this.body.value = this.email.value = ''
      return true
    } catch (thrown) {
      const failure = asFailure(thrown)
      developerLog('FeedbackController', '提交反馈失败', failure)
      this.error.value = backendMessageOr(failure, '') || (() => textNow(VarnelFeedbackPageText).submitFailed)
      return false
    } finally {
      this.isSending.value = false
    }
  }
}
