import type { ReaderChapterResponse } from '../../../api/reader/chapter/chapter-response'
import type { ReaderTermMark } from '../../../api/reader/chapter/text-marks'
import type { ReaderExplainRecord } from '../../../api/reader/explain-record'
import type { ReaderExplainRequest, ReaderTextMode } from '../../../api/reader/explain-request'
import type { ReaderTermFeedback } from '../../../api/reader/reader-term-api'
import { isGuest } from '../../../core/present-account'
import type { ReaderTextSelection } from '../../engine/selection/text-selection'
import type { ReaderExplainMark } from '../../engine/values/explain-mark'
import { perChapter } from '../per-chapter'
import type { ReaderPages } from '../reader-pages'
import { readerParagraphAt } from '../reader-place'
import { readerExplainMarksOf, readerExplainRequestOf, readerTermExplainRecordOf } from './explain-marks'
import type { ExplainScope } from './explain-records'
import type { ReaderExplainSession } from './explain-session'

type Chapter = ReaderChapterResponse

/** How a term's card explains it: not at all, by asking the server, or after the reader has signed in. */
export type ReaderTermExplainMode = 'none' | 'session' | 'login'

/** A marked term, and what the reader had before them. */
export interface ReaderTermFeedbackTarget extends Omit<ReaderTermFeedback, 'reason' | 'note'> {
  readonly workId: string
}

/** The server's own text, of which the pages show only some words. */
export interface FullerText {
  readonly chapterOf: (shown: Chapter) => Chapter
  /** How far behind a paragraph's beginning there the words on the page begin; null where the two can't be matched. */
  readonly shiftOf: (shown: Chapter, paragraphIndex: number) => number | null
}

interface TextOnPages {
  readonly workId: string
  readonly pages: ReaderPages
  readonly modeOf: (chapter: Chapter) => ReaderTextMode
  /** Asks again for a chapter whose words have changed. */
  readonly reload: (chapterId: string) => void
  /** Only for the cards of the home page. */
  readonly fuller?: FullerText
}

const none: readonly ReaderExplainMark[] = []

/** What the words of a text mean, and which were explained before: in an open work, and on the cards of the home page. */
export class ExplainedText {
  /** What a page draws under explained words. */
  readonly marksFor: (chapterId: string) => readonly ReaderExplainMark[]

  constructor(
    readonly session: ReaderExplainSession,
    private readonly text: TextOnPages,
  ) {
    this.marksFor = perChapter(text.pages, this.marksOf, none)
  }

  readonly reload = (chapterId: string): void => this.text.reload(chapterId)

  /** Reads what was explained in a chapter before. */
  readonly bringRecords = (chapter: Chapter | null): void => {
    if (!chapter?.locale) return
    void this.session.records.load(this.scopeOf(chapter), `${chapter.projectionId}|${chapter.sourceVersion}`)
  }

  /** Whether the server explains anything in the chapter. */
  readonly isOfferedIn = (chapterId: string): boolean => this.text.pages.find(chapterId)?.aiExplainEnabled === true

  /** Null where the selected words can't be explained. */
  readonly requestOf = ({ chapterId, spans }: ReaderTextSelection): ReaderExplainRequest | null => {
    const { pages, fuller, workId } = this.text
    const shown = pages.find(chapterId)
    if (!shown?.aiExplainEnabled) return null
    const sent = spans.flatMap((span) => {
      const shift = this.shiftOf(shown, span.paragraphIndex)
      return shift === null ? [] : { ...span, start: span.start + shift, end: span.end + shift }
    })
    if (sent.length < spans.length) return null
    const place = { mode: this.text.modeOf(shown), workId, isHomePreview: fuller !== undefined }
    return readerExplainRequestOf(fuller?.chapterOf(shown) ?? shown, sent, place)
  }

  /** What was said of a term before. */
  readonly ofTerm = (chapterId: string, mark: ReaderTermMark): ReaderExplainRecord | null =>
    readerTermExplainRecordOf(this.marksFor(chapterId), mark)

  readonly termModeOf = (chapterId: string, mark: ReaderTermMark): ReaderTermExplainMode => {
    if (this.ofTerm(chapterId, mark)) return 'session'
    if (isGuest()) return 'login'
    return this.termRequestOf(chapterId, mark) ? 'session' : 'none'
  }

  readonly openTerm = (chapterId: string, mark: ReaderTermMark): void => {
    const record = this.ofTerm(chapterId, mark)
    const request = isGuest() ? null : this.termRequestOf(chapterId, mark)
    if (record) this.session.reopen(record)
    else if (request) this.session.open(request)
  }

  /** What the server has to know of a term that a reader finds wrong. */
  readonly feedbackTargetOf = (chapterId: string, mark: ReaderTermMark): ReaderTermFeedbackTarget => {
    const chapter = this.text.pages.find(chapterId)
    const shift = (chapter && this.shiftOf(chapter, mark.paragraphIndex)) ?? 0
    return {
      workId: this.text.workId,
      chapterId,
      mark: { ...mark, startOffset: mark.startOffset + shift, endOffset: mark.endOffset + shift },
      locale: chapter?.locale ?? null,
      mode: chapter && this.text.modeOf(chapter),
      explanation: this.ofTerm(chapterId, mark)?.explanation ?? null,
    }
  }

  private shiftOf(shown: Chapter, paragraphIndex: number): number | null {
    const { fuller } = this.text
    return fuller ? fuller.shiftOf(shown, paragraphIndex) : 0
  }

  private readonly marksOf = (shown: Chapter): readonly ReaderExplainMark[] => {
    const records = this.session.records.of(this.scopeOf(shown))
    if (records.length === 0) return none
    const { fuller } = this.text
    const marks = readerExplainMarksOf(fuller?.chapterOf(shown) ?? shown, records)
    return fuller ? marks.flatMap((mark) => this.onPage(shown, mark)) : marks
  }

  /** The part of a mark that lies on words which are shown. */
  private onPage(shown: Chapter, mark: ReaderExplainMark): readonly ReaderExplainMark[] {
    const shift = this.shiftOf(shown, mark.paragraphIndex)
    const { length } = readerParagraphAt(shown, mark.paragraphIndex)?.body ?? ''
    if (shift === null) return []
    const start = Math.max(mark.start - shift, 0)
    const end = Math.min(mark.end - shift, length)
    return start < end ? [{ ...mark, start, end }] : []
  }

  private termRequestOf(chapterId: string, { paragraphIndex, startOffset, endOffset }: ReaderTermMark) {
    const spans = [{ paragraphIndex, start: startOffset, end: endOffset }]
    const request = this.requestOf({ chapterId, spans })
    return request && { ...request, isTermMark: true }
  }

  private scopeOf = (chapter: Chapter): ExplainScope => ({
    chapterId: chapter.chapterId,
    locale: chapter.locale ?? '',
    mode: this.text.modeOf(chapter),
  })
}
