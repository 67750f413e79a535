import { AgeBandStatus } from '../../api/auth/age-band'
import type { AgeBandAnswer } from '../../api/auth/age-band-answer'
import { AgeBandSheet } from '../../common/age-band/age-band-sheet'
import { leaveAccountPages } from '../../common/guest/guest-navigation'
import type { SignInAttempt } from './sign-in-attempt'

export interface NewAccountConsent {
  readonly termsAccepted: true
  readonly ageBand: AgeBandAnswer
}

/** Asks for what a new account takes; null when the reader put it off or is too young, and then reads on as a guest. */
export async function askForConsent(attempt: SignInAttempt, termsAccepted: boolean): Promise<NewAccountConsent | null> {
  const ageBand = await AgeBandSheet.show({ mode: 'create', termsRequired: !termsAccepted, guestAvailable: true })
  if (!ageBand || !attempt.isCurrent) return null
  if (ageBand.status !== AgeBandStatus.under16) return { termsAccepted: true, ageBand }
  leaveAccountPages()
  return null
}
