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

  readonly overlappingExplanation = (highlight: ReaderHighlight): ReaderExplainMark | null =>
    this.highlights.explainedUnder(highlight, this.marksFor(highlight.chapterId))
}
