import { jsonStringList } from '../../core/json'
import { flag, type ModelOf, model, objectOrNull, word } from '../../core/model'

export const AgeBandStatus = {
  unknown: 'unknown',
  under16: 'under_16',
  teen: 'teen_16_17',
  adult: 'adult',
} as const
export type AgeBandStatus = (typeof AgeBandStatus)[keyof typeof AgeBandStatus]

const statuses = Object.values(AgeBandStatus)

/** What the server knows of the reader's age. */
export const AgeBand = model({
  status: word('status', AgeBandStatus, AgeBandStatus.unknown),
  /** How the server came to know. */
  source: word('source', ['self_declared', 'pilot_presumed', 'support_corrected'], null),
  questionPending: flag('question_pending'),
  /** What the reader may change the answer to without asking support. */
  selfChangeAllowedTo: (map) =>
    jsonStringList(map, 'self_change_allowed_to').flatMap((text) => statuses.filter((status) => status === text)),
})
export interface AgeBand extends ModelOf<typeof AgeBand> {}

/** None where the server says nothing of it. */
export const ageBandIn = objectOrNull('age_band', AgeBand)

/** What the reader said of their age. */
export interface AgeBandAnswer {
  readonly status: AgeBandStatus
  readonly guardianConsentDeclared: boolean
}

/** Goes along with the wording that the reader was asked with. */
export const ageBandFields = ({ status, guardianConsentDeclared }: AgeBandAnswer) => ({
  age_band: status,
  guardian_consent_declared: status === AgeBandStatus.teen ? guardianConsentDeclared : undefined,
  age_question_version: 'age-question-v1',
  personalization_notice_version: status === AgeBandStatus.adult ? 'personalization-notice-v1' : undefined,
})

export const AgeBandUpdateResult = model({
  /** The account may not be used at this age. */
  accountRestricted: flag('account_restricted'),
})
export interface AgeBandUpdateResult extends ModelOf<typeof AgeBandUpdateResult> {}
