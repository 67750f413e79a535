import type { ReaderHighlight } from '../../api/reader/highlight'
import type { ReaderExplainMark } from '../engine/values/explain-mark'
import { ReaderExplainSession } from './explain/explain-session'
import { ExplainedText } from './explain/explained-text'
import type { ReaderCore } from './reader-core'
import type { ReaderHighlights } from './reader-highlights'

/** What passages and terms of the open work mean, and which were explained before. */
export class ReaderExplain extends ExplainedText {
  constructor(
    core: ReaderCore,
    private readonly highlights: ReaderHighlights,
  ) {
    super(new ReaderExplainSession(), {
      workId: core.workId,
      pages: core.pages,
      modeOf: ({ mode }) => (mode === 'source' || core.edition.value.mode === 'source' ? 'source' : 'translation'),
      reload: (chapterId) => void core.refresh.chapter(chapterId),
    })
    core.onClear(() => this.session.reset())
    core.onClose(() => this.session.dispose())
    core.watch(() => core.chapter.value, this.bringRecords)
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
}
