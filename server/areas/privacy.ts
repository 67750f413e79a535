import type { Account } from '../accounts'
import type { Area } from '../area'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount, textIn } from '../request'
import type { State } from '../state'

/** What an account has said to recommendations made to its taste. */
export interface Privacy {
  readonly isWanted: boolean
  readonly acknowledgedNotice: string
}

const notice = 'personalization-notice-v1'

export const privacyArea: Area = (app, state) => {
  app.get('/api/v1/reader/privacy-settings', (c) => c.json(privacyAnswer(state, requiredAccount(c, state))))

  app.put('/api/v1/reader/privacy-settings', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    const isWanted = body.personalized_recommendation_enabled
    if (typeof isWanted !== 'boolean') throw new Refusal(400, 'field_required')
    const acknowledgedNotice =
      textIn(body, 'notice_acknowledged_version') || state.privacy.of(account).acknowledgedNotice
    const blocked = blockedReason(account, acknowledgedNotice)
    if (isWanted && blocked === 'notice_pending') throw new Refusal(409, 'personalization_notice_required')
    if (isWanted && blocked) throw new Refusal(403, 'personalization_requires_adult')
    state.privacy.set(account, { isWanted, acknowledgedNotice })
    return c.json(privacyAnswer(state, account))
  })
}

/** A new account may have read the notice while it was opened. */
export function acknowledgeAtStart({ privacy }: State, account: Account, acknowledgedNotice: string): void {
  privacy.set(account, { ...privacy.of(account), acknowledgedNotice })
}

export function privacyAnswer({ privacy }: State, account: Account) {
  const { isWanted, acknowledgedNotice } = privacy.of(account)
  const blocked = blockedReason(account, acknowledgedNotice)
  return {
    personalized_recommendation_enabled: isWanted && blocked === null,
    personalized_recommendation_switch: isWanted,
    personalized_recommendation_blocked_reason: blocked,
    personalization_notice_version: blocked === 'notice_pending' ? notice : '',
  }
}

function blockedReason({ ageBand }: Account, acknowledgedNotice: string): string | null {
  if (ageBand.status === 'unknown') return 'age_unknown'
  if (ageBand.status !== 'adult') return 'minor'
  return acknowledgedNotice === notice ? null : 'notice_pending'
}
