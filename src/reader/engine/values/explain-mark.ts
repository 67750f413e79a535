import type { ReaderExplainRecord } from '../../../api/reader/explain-record'

/** The part of an explained passage that lies in one paragraph; offsets count in its body. */
export interface ReaderExplainMark {
  readonly chapterId: string
  readonly record: ReaderExplainRecord
  readonly paragraphIndex: number
  readonly start: number
  readonly end: number
}
