/*
 * Links words of an own book to their explanations, both as requests for new ones and as marks for
 * those already recorded. A change of the chapter in view, or of whether explaining is offered,
 * leads to loading the unit's records, and `marksFor` turns records into ranges chapter by
 * chapter. Requests, marks and loading share one test for the original. The session is reset when
 * the book is cleared and disposed of when it closes.
 */
import { computed, type ReadonlySignal } from '@preact/signals'
import type { PersonalLibraryExplainRequest } from '../../../api/reader/explain-request'
import type { ReaderHighlight } from '../../../api/reader/highlight'
import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import { find } from '../../../core/registry'
import type { ReaderTextSelection } from '../../engine/selection/text-selection'
import type { ReaderExplainMark } from '../../engine/values/explain-mark'
import { ReaderExplainSession } from '../explain/explain-session'
import { perChapter } from '../per-chapter'
import type { OwnBook } from './own-book'
import type { OwnChapter } from './own-chapter'
import type { OwnHighlights } from './own-highlights'
import { explainRangesOf, explainRequestOf } from './unit-passages'

/** What passages of an own book mean, and which were explained before. Only its original can be explained. */
export class OwnExplain {
  readonly session = new ReaderExplainSession()
  readonly isPersonal = true
  readonly closeWhen: ReadonlySignal<boolean>
  readonly marksFor: (unitId: string) => readonly ReaderExplainMark[]

  constructor(
    private readonly core: OwnBook,
    private readonly highlights: OwnHighlights,
  ) {
    // The arrow fields declared further down are already set here, since field initialisers run
    // before the constructor body.
    this.closeWhen = core.isLost
    this.marksFor = perChapter(core.pages, this.marksOf, [])
    core.onClear(() => this.session.reset())
    core.onClose(() => this.session.dispose())
    // Watches false while explaining isn't offered, so that the chapter counts as a change once it
    // is, and its records are then fetched.
    core.watch(() => this.isOffered.value && core.chapter.value, this.bringRecords)
  }

  /** Until the server says otherwise. */
  readonly isOffered: ReadonlySignal<boolean> = computed(() => {
    const { capabilities } = find(personalLibrarySession).catalogue
    return !this.core.isLost.value && capabilities.value?.aiExplainEnabled !== false
  })

  /** Null where the selected words can't be explained. */
  readonly requestOf = ({ chapterId, spans }: ReaderTextSelection): PersonalLibraryExplainRequest | null => {
    const chapter = this.core.pages.find(chapterId)
    const unit = { bookId: this.core.bookId, unitId: chapterId }
    // A selection in a unit that is no longer among the pages gives null too.
    return chapter && this.isOffered.value && isOriginal(chapter) ? explainRequestOf(chapter.map, spans, unit) : null
  }

  readonly reload = (unitId: string): void => void this.core.refresh.chapter(unitId)

  readonly overlappingExplanation = (highlight: ReaderHighlight): ReaderExplainMark | null =>
    this.highlights.explainedUnder(highlight, this.marksFor(highlight.containerId))

  private readonly marksOf = (chapter: OwnChapter): readonly ReaderExplainMark[] => {
    const { chapterId, map } = chapter
    if (!isOriginal(chapter)) return []
    const records = this.session.records.of({ bookId: this.core.bookId, unitId: chapterId })
    return explainRangesOf(map, records).map((range) => ({ ...range, chapterId }))
  }

  private readonly bringRecords = (chapter: OwnChapter | false | null) => {
    if (!chapter || !isOriginal(chapter)) return
    const { unitId, body } = chapter.unit
    void this.session.records.load({ bookId: this.core.bookId, unitId }, body)
  }
}

/**
 * A source view with an empty map fails this as well, so nothing is requested, marked or loaded
 * for it.
 */
const isOriginal = ({ unit, map }: OwnChapter) => unit.view === 'source' && !map.isEmpty
