import { type Field, type ModelOf, model, trimmedOrNull, word } from '../../core/model'
import { invalidResponse } from '../../net/backend-api-error'
import { SafetyTarget, SafetyTargetType } from './safety-target'

/** In the order in which they are offered. */
export const ReportReason = {
  sexualContent: 'sexual_content',
  violence: 'violence',
  harassment: 'harassment',
  hate: 'hate',
  childSafety: 'child_safety',
  copyright: 'copyright',
  spam: 'spam',
  other: 'other',
} as const
export type ReportReason = (typeof ReportReason)[keyof typeof ReportReason]

// Strict, unlike most models: a report with a missing or unknown field would be shown wrongly, so reading it fails.

const strictText =
  (key: string): Field<string> =>
  ({ [key]: value }) => {
    if (typeof value !== 'string') throw invalidResponse()
    return value
  }

const strictWord =
  <Word extends string>(key: string, words: Readonly<Record<string, Word>>): Field<Word> =>
  (map) => {
    const found = word(key, words, null)(map)
    if (found === null) throw invalidResponse()
    return found
  }

const targetType = strictWord('target_type', SafetyTargetType)
const targetId = strictText('target_id')

/** What the reader has reported, and what came of it. */
export const ContentReport = model(
  {
    reportId: strictText('report_id'),
    target: (map) => new SafetyTarget(targetType(map), targetId(map)),
    reason: strictWord('reason_code', ReportReason),
    status: strictText('status'),
    resolution: trimmedOrNull('resolution'),
  },
  { isOpen: ({ status }) => status === 'open' || status === 'reviewing' },
)
export interface ContentReport extends ModelOf<typeof ContentReport> {}
