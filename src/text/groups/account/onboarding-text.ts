import { plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelOnboardingPageText extends texts('pages.onboarding', {
  saveFailed: plain,
  interestsFailed: plain,
}) {}
