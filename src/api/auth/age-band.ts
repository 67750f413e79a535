import { isJsonObject, jsonStringList } from '../../core/json'

export const AgeBandStatus = {
  unknown: 'unknown',
  under16: 'under_16',
  teen: 'teen_16_17',
  adult: 'adult',
  /** None for anything that is not exactly a word of the server. */
  tryParse: (value: unknown): AgeBandStatus | null => statuses.find((status) => status === value) ?? null,
} as const
export type AgeBandStatus = 'unknown' | 'under_16' | 'teen_16_17' | 'adult'

const statuses: readonly AgeBandStatus[] = ['unknown', 'under_16', 'teen_16_17', 'adult']

/** How the server came to know. */
export type AgeBandSource = 'self_declared' | 'pilot_presumed' | 'support_corrected'

const sources: readonly AgeBandSource[] = ['self_declared', 'pilot_presumed', 'support_corrected']

export interface AgeBand {
  readonly status: AgeBandStatus
  readonly source: AgeBandSource | null
  readonly questionPending: boolean
  /** What the reader may change the answer to without asking support. */
  readonly selfChangeAllowedTo: readonly AgeBandStatus[]
}

export const AgeBand = {
  tryParse(value: unknown): AgeBand | null {
    if (!isJsonObject(value)) return null
    return {
      status: AgeBandStatus.tryParse(value.status) ?? AgeBandStatus.unknown,
      source: sources.find((source) => source === value.source) ?? null,
      questionPending: value.question_pending === true,
      selfChangeAllowedTo: jsonStringList(value, 'self_change_allowed_to').flatMap(
        (text) => AgeBandStatus.tryParse(text) ?? [],
      ),
    }
  },
}
