import { AgeBandStatus } from './age-band'

/** What the reader said of his age, and the wording he was asked with. */
export interface AgeBandAnswer {
  readonly status: AgeBandStatus
  readonly guardianConsentDeclared: boolean
}

export const AgeBandAnswer = {
  toJson: ({ status, guardianConsentDeclared }: AgeBandAnswer) => ({
    age_band: status,
    guardian_consent_declared: status === AgeBandStatus.teen ? guardianConsentDeclared : undefined,
    age_question_version: 'age-question-v1',
    personalization_notice_version: status === AgeBandStatus.adult ? 'personalization-notice-v1' : undefined,
  }),
}
