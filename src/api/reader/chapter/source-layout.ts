import { type Json, jsonInt, jsonMap, jsonStringOrNull, jsonTrimmedOrNull } from '../../../core/json'
import { ReaderSourceMediaPlacement } from './source-media-placement'

/** How a block stood in the source book. Lengths are in ems of the paragraph's font size. */
export interface ReaderSourceLayout {
  readonly preserveSpace: boolean
  /** Line length in characters. */
  readonly measure: number | null
  readonly direction: string | null
  readonly firstIndent: number | null
  readonly hangingIndent: number | null
  readonly startIndent: number | null
  readonly spaceBefore: number | null
  readonly spaceAfter: number | null
  readonly lineIndents: readonly number[]
  /** The printed marker of a list item, for example. */
  readonly label: string | null
  readonly role: string | null
  readonly level: number
  readonly literalText: string | null
  readonly columns: readonly string[]
  readonly mediaLayout: readonly ReaderSourceMediaPlacement[]
  readonly relatedParagraph: number | null
}

export const ReaderSourceLayout = {
  fromJson(json: unknown): ReaderSourceLayout {
    const map = jsonMap(json)
    const measure = jsonInt(map, 'measure')
    return {
      preserveSpace: map.preserve_space === true,
      measure: measure >= 4 && measure <= 120 ? measure : null,
      direction: jsonTrimmedOrNull(map, 'direction'),
      firstIndent: within(map.first_indent, -12, 12),
      hangingIndent: within(map.hanging_indent, 0, 12),
      startIndent: within(map.start_indent, 0, 12),
      spaceBefore: within(map.space_before, 0, 6),
      spaceAfter: within(map.space_after, 0, 6),
      lineIndents: listOf(map, 'line_indents')
        .slice(0, 256)
        .map((indent) => within(indent, 0, 12) ?? 0),
      label: jsonTrimmedOrNull(map, 'label'),
      role: jsonTrimmedOrNull(map, 'role'),
      level: Math.min(Math.max(jsonInt(map, 'level'), 0), 6),
      literalText: jsonStringOrNull(map, 'literal_text'),
      columns: listOf(map, 'columns').filter((column) => typeof column === 'string'),
      mediaLayout: ReaderSourceMediaPlacement.parseLayout(map.media_layout),
      relatedParagraph: Number.isInteger(map.related_paragraph) ? within(map.related_paragraph, 0, 0x7fffffff) : null,
    }
  },
}

/** A length outside its bounds is a mistake of the source, not a wish for the nearest bound: it is dropped. */
const within = (value: unknown, min: number, max: number): number | null =>
  typeof value === 'number' && value >= min && value <= max ? value : null

const listOf = (map: Json, key: string): readonly unknown[] => (Array.isArray(map[key]) ? map[key] : [])
