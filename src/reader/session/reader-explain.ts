import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import type { ReaderTermMark } from '../../api/reader/chapter/term-mark'
import type { ReaderExplainRecord } from '../../api/reader/explain-record'
import type { ReaderExplainRequest, ReaderTextMode } from '../../api/reader/explain-request'
import type { ReaderHighlight } from '../../api/reader/highlight'
import { isGuest } from '../../core/present-account'
import type { ReaderTextSelection } from '../engine/selection/text-selection'
import type { ReaderExplainMark } from '../engine/values/explain-mark'
import { readerExplainMarksOf, readerExplainRequestOf, readerTermExplainRecordOf } from './explain/explain-marks'
import type { ExplainScope } from './explain/explain-records'
import { ReaderExplainSession } from './explain/explain-session'
import { perChapter } from './per-chapter'
import type { ReaderCore } from './reader-core'
import type { ReaderHighlights } from './reader-highlights'

type Chapter = ReaderChapterResponse

/** How a term's card explains it: not at all, by asking the server, or after the reader has signed in. */
export type ReaderTermExplainMode = 'none' | 'session' | 'login'

/** What passages and terms of the open work mean, and which were explained before. */
export class ReaderExplain {
  readonly session = new ReaderExplainSession()
  /** What a page draws under explained words. */
  readonly marksFor: (chapterId: string) => readonly ReaderExplainMark[]

  constructor(
    private readonly core: ReaderCore,
    private readonly highlights: ReaderHighlights,
  ) {
    this.marksFor = perChapter(
      core.pages,
      (chapter) => readerExplainMarksOf(chapter, this.session.records.of(this.scopeOf(chapter))),
      [],
    )
    core.onClear(() => this.session.reset())
    core.onClose(() => this.session.dispose())
    core.watch(
      () => core.chapter.value,
      (chapter) => {
        if (!chapter?.locale) return
        void this.session.records.load(this.scopeOf(chapter), `${chapter.projectionId}|${chapter.sourceVersion}`)
      },
    )
  }

  /** Whether the server explains anything in the chapter. */
  readonly isOfferedIn = (chapterId: string): boolean => this.core.pages.find(chapterId)?.aiExplainEnabled === true

  /** Null where the selected words can't be explained. */
  readonly requestOf = ({ chapterId, spans }: ReaderTextSelection): ReaderExplainRequest | null => {
    const chapter = this.core.pages.find(chapterId)
    if (!chapter?.aiExplainEnabled) return null
    return readerExplainRequestOf(chapter, spans, { mode: this.modeOf(chapter), workId: this.core.workId })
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

  /** The newest explanation that shares words with a highlight. */
  readonly overlapping = (highlight: ReaderHighlight): ReaderExplainMark | null => {
    const { chapterId } = highlight
    const ids = new Set(this.highlights.group(highlight).map(({ highlightId }) => highlightId))
    const marked = this.highlights
      .marksFor(chapterId)
      .filter(({ id, wholeParagraph }) => ids.has(id) && !wholeParagraph)
    const isUnder = (explained: ReaderExplainMark) =>
      marked.some(
        ({ paragraphIndex, start, end }) =>
          paragraphIndex === explained.paragraphIndex && start < explained.end && explained.start < end,
      )
    return this.marksFor(chapterId).findLast(isUnder) ?? null
  }

  readonly modeOf = ({ mode }: Chapter): ReaderTextMode =>
    mode === 'source' || this.core.edition.value.mode === 'source' ? 'source' : 'translation'

  private termRequestOf(chapterId: string, { paragraphIndex, startOffset, endOffset }: ReaderTermMark) {
    const spans = [{ paragraphIndex, start: startOffset, end: endOffset }]
    const request = this.requestOf({ chapterId, spans })
    return request && { ...request, isTermMark: true }
  }

  private scopeOf = (chapter: Chapter): ExplainScope => ({
    chapterId: chapter.chapterId,
    locale: chapter.locale ?? '',
    mode: this.modeOf(chapter),
  })
}
