import { computed, signal } from '@preact/signals'
import { readerSafetyApi } from '../../api/safety/reader-safety-api'
import type { FeedbackArgs } from '../../common/route-arguments/settings-routes'
import { Sending } from '../../common/sending/sending'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { ContentTextLimits } from '../../text/content-text-limits'
import { VarnelFeedbackPageText } from '../../text/groups/profile/feedback-text'
import { textNow } from '../../text/use-text'

export const feedbackCategories = ['general', 'bug', 'content', 'translation', 'account', 'other'] as const
type FeedbackCategory = (typeof feedbackCategories)[number]

export const longestMessage = 4000
export const longestAddress = 254

interface Message {
  readonly category: FeedbackCategory
  readonly body: string
  readonly contactEmail: string
}

/** A message to those who make the app. */
export class FeedbackController extends PageController {
  /** Such as the passage that a correction is about. */
  private readonly start: string
  readonly category = signal<FeedbackCategory>('general')
  readonly body = signal('')
  readonly email = signal('')
  readonly sending = new Sending('FeedbackController', {
    send: (message: Message, idempotencyKey) => find(readerSafetyApi).submitFeedback({ ...message, idempotencyKey }),
    failed: () => textNow(VarnelFeedbackPageText).submitFailed,
  })

  constructor(args?: FeedbackArgs) {
    super()
    if (args) this.category.value = args.category
    this.start = [...(args?.message ?? '')].slice(0, longestMessage).join('')
    this.body.value = this.start
    this.watch(
      () => JSON.stringify([this.category.value, this.body.value, this.email.value]),
      () => {
        this.sending.error.value = null
      },
    )
  }

  override hasChanges(): boolean {
    const written = this.body.peek() === this.start ? '' : this.body.peek()
    return written.trim() !== '' || this.email.peek().trim() !== ''
  }

  readonly canSubmit = computed(
    () =>
      !this.sending.isBusy.value &&
      this.body.value.trim() !== '' &&
      ContentTextLimits.fits(this.body.value, longestMessage) &&
      ContentTextLimits.fits(this.email.value, longestAddress),
  )

  /** True when the server took the message. */
  submit = async (): Promise<boolean> => {
    if (!this.canSubmit.peek()) return false
    const [category, body, contactEmail] = [this.category.peek(), this.body.peek().trim(), this.email.peek().trim()]
    const sent = await this.sending.run({ category, body, contactEmail })
    if (sent?.end !== 'done') return false
    this.body.value = this.email.value = ''
    return true
  }
}
