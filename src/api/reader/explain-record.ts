import { date, type Field, flag, int, list, type ModelOf, model, text, trimmed, trimmedOrNull } from '../../core/model'

const ExplainRecord = model({
  requestId: trimmed('request_id'),
  paragraphStart: int('paragraph_start', -1),
  paragraphEnd: int('paragraph_end', -1),
  startOffset: int('start_offset', -1),
  endOffset: int('end_offset', -1),
  selectedText: text('selected_text'),
  explanation: trimmed('explanation'),
  explainLocale: trimmedOrNull('explain_locale'),
  createdAt: date('created_at'),
  mine: flag('mine'),
  canDelete: flag('can_delete'),
})
/** An explanation of a passage, from startOffset in its first paragraph to endOffset in its last. */
export interface ReaderExplainRecord extends ModelOf<typeof ExplainRecord> {}

const isPassage = ({ paragraphStart, paragraphEnd, startOffset, endOffset }: ReaderExplainRecord) =>
  paragraphStart >= 0 &&
  paragraphEnd >= paragraphStart &&
  startOffset >= 0 &&
  endOffset >= 0 &&
  (paragraphEnd > paragraphStart || endOffset > startOffset)

/** Without those that say nothing, or have no passage they could belong to. */
export const readerExplainRecords: Field<readonly ReaderExplainRecord[]> = list(
  'items',
  ExplainRecord,
  (record) => record.requestId !== '' && record.explanation !== '' && isPassage(record),
)

/** What a reader can report about an explanation. */
export const ReaderExplainProblem = {
  wrong: 'wrong',
  irrelevant: 'irrelevant',
  spoiler: 'spoiler',
  other: 'other',
} as const
export type ReaderExplainProblem = (typeof ReaderExplainProblem)[keyof typeof ReaderExplainProblem]
