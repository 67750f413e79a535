import { plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelOnboardingPageText extends texts('pages.onboarding', {
  saveFailed: plain,
  /** No answer came. */
  saveUnsure: plain,
  /** When they can't be had, or nobody knows whether they were saved. */
  interestsFailed: plain,
}) {}
