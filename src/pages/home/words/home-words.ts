import { effect, untracked } from '@preact/signals'
import type { ReaderChapterResponse } from '../../../api/reader/chapter/chapter-response'
import type { ReaderTextMode } from '../../../api/reader/explain-request'
import { Latest } from '../../../core/latest'
import type { ReaderTextSelection } from '../../../reader/engine/selection/text-selection'
import type { ReaderExplainMark } from '../../../reader/engine/values/explain-mark'
import { ReaderExplainSession } from '../../../reader/session/explain/explain-session'
import { ExplainedText } from '../../../reader/session/explain/explained-text'
import { readerParagraphAt } from '../../../reader/session/reader-place'
import { ReaderRetranslationSession } from '../../../reader/session/retranslation/retranslation-session'
import { openExplainMark } from '../../../reader/view/marks/explain-actions'
import { readerTermActions } from '../../../reader/view/terms/term-actions'
import type { HomeActions } from '../actions/home-actions'
import type { HomeController } from '../home-controller'
import type { HomeTrial } from '../trial/home-trial'
import { trialSelectionActions } from './trial-selection'

type Chapter = ReaderChapterResponse

/** What can be asked about the words on the cards. All cards share what was asked before, and keep it when they go. */
export class HomeWords {
  readonly explanations = new ReaderExplainSession()
  readonly retranslations = new ReaderRetranslationSession()
  private readonly known = new WeakMap<HomeTrial, TrialWords>()

  constructor(
    private readonly home: HomeController,
    readonly actions: HomeActions,
  ) {
    const stop = effect(this.bringRecords)
    new Latest(home).onAccountChange(() => {
      this.explanations.reset()
      this.retranslations.reset()
      this.bringRecords()
    })
    home.onClose(() => {
      stop()
      this.explanations.dispose()
      this.retranslations.dispose()
    })
  }

  readonly of = (trial: HomeTrial): TrialWords => {
    const words = this.known.get(trial) ?? makeWords(trial, this)
    this.known.set(trial, words)
    return words
  }

  /** Only the card in view asks what was explained on it. */
  private readonly bringRecords = (): void => {
    const item = this.home.feed.current.value
    if (item?.kind !== 'work') return
    const trial = untracked(() => this.home.trials.of(item))
    const chapter = trial.pages.chapter.value
    const bring = () => this.home.feed.current.peek() === item && this.of(trial).bringRecords(chapter)
    // The marks on a card would hold up the finger that is bringing it.
    void untracked(() => this.home.feed.pager.settled()).then(bring)
  }
}

export type TrialWords = ReturnType<typeof makeWords>

/** The same for one card, as its text wants it. */
function makeWords(trial: HomeTrial, home: HomeWords) {
  const text = new ExplainedText(home.explanations, {
    workId: trial.work.workId,
    pages: trial.pages,
    modeOf,
    reload: () => void trial.recheck(),
    fuller: {
      chapterOf: (shown) => trial.receivedChapter(shown.chapterId) ?? shown,
      shiftOf: (shown, paragraphIndex) => shiftOf(trial.receivedChapter(shown.chapterId), shown, paragraphIndex),
    },
  })
  return {
    marksFor: text.marksFor,
    bringRecords: text.bringRecords,
    onExplainMark: (mark: ReaderExplainMark) => openExplainMark(text, mark),
    ...readerTermActions(text),
    selectionActions: (selection: ReaderTextSelection) => trialSelectionActions(trial, selection, text, home),
  }
}

const modeOf = ({ mode, projectionStatus, projectionId }: Chapter): ReaderTextMode =>
  mode === 'source' || projectionStatus === 'source' || projectionId === null ? 'source' : 'translation'

/** Where a card's plainer paragraph begins in the one that the server knows. */
function shiftOf(received: Chapter | null, shown: Chapter, paragraphIndex: number): number | null {
  const original = received && readerParagraphAt(received, paragraphIndex)
  const words = readerParagraphAt(shown, paragraphIndex)?.body
  if (!original?.contentHash || original.role !== null || !words) return null
  const start = original.body.indexOf(words)
  return start === original.body.lastIndexOf(words) && start >= 0 ? start : null
}
