import { type Json, jsonTrimmedOrNull, jsonWord } from '../../core/json'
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

/** What the reader has reported, and what came of it. */
export interface ContentReport {
  readonly reportId: string
  readonly target: SafetyTarget
  readonly reason: ReportReason
  readonly status: string
  readonly resolution: string | null
}

export const ContentReport = {
  /**
   * Strict, unlike most models: a report with a missing or unknown field would be shown wrongly, so reading it fails.
   */
  fromJson: (json: Json): ContentReport => ({
    reportId: requiredText(json, 'report_id'),
    target: new SafetyTarget(requiredWord(json, 'target_type', SafetyTargetType), requiredText(json, 'target_id')),
    reason: requiredWord(json, 'reason_code', ReportReason),
    status: requiredText(json, 'status'),
    resolution: jsonTrimmedOrNull(json, 'resolution'),
  }),

  isOpen: ({ status }: ContentReport): boolean => status === 'open' || status === 'reviewing',
}

function requiredText(json: Json, key: string): string {
  const value = json[key]
  if (typeof value !== 'string') throw invalidResponse()
  return value
}

function requiredWord<T extends string>(json: Json, key: string, words: Readonly<Record<string, T>>): T {
  const word = jsonWord(json, key, words, null)
  if (word === null) throw invalidResponse()
  return word
}
