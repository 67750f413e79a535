import { computed, type ReadonlySignal, signal } from '@preact/signals'
import type { PersonalLibraryUnitTranslationStatus } from '../../../api/own-books/library-book'
import type { PersonalLibraryUnit } from '../../../api/own-books/library-unit'
import { startPoller } from '../../../core/poller'
import { SignalMap } from '../../../core/signal-map'
import { listenToLifecycle } from '../../../platform/app-lifecycle'
import type { BookTurns } from '../book-turns'
import { readerSpotAtParagraph } from '../reader-place'
import type { OwnBook } from './own-book'
import type { OwnChapter } from './own-chapter'
import { type OwnEdition, original } from './own-texts'

export interface OwnEditionOption extends OwnEdition {
  /** How many units can be read in it; 0 for the original. */
  readonly translatedUnits: number
}

const minute = 60_000
/** After so long nobody asks by themselves any more. */
const patience = 5 * minute

const isAwaited = (status: PersonalLibraryUnitTranslationStatus | null): boolean =>
  status === 'not_started' || status === 'queued' || status === 'translating'

/** What is said over a text that should have been a translation. */
const notices = {
  not_started: 'notStarted',
  queued: 'translating',
  translating: 'translating',
  deferred: 'deferred',
  failed: 'failed',
  unavailable: 'unavailable',
  not_shared_yet: 'notSharedYet',
} as const
type Notice = (typeof notices)[keyof typeof notices] | 'ready' | 'stopped'

/** In which text an own book is read. A unit shows its original until its translation is there. */
export class OwnTranslations {
  /** Finished while their originals were read: a text isn't exchanged under the reader's eyes. */
  private readonly finished = new SignalMap<string, OwnChapter>()
  /** What the server has said of units since their texts came. */
  private readonly told = new SignalMap<string, PersonalLibraryUnitTranslationStatus | null>()
  private readonly waitingSince = signal(0)
  private readonly stopped = signal(false)

  constructor(
    private readonly core: OwnBook,
    private readonly turns: BookTurns<OwnChapter>,
    isSeen: () => boolean,
  ) {
    core.refresh.holdsBack = this.holdsBack
    core.onClear(this.forget)
    core.watch(() => core.chapter.value?.chapterId, this.waitAnew)
    core.onClose(listenToLifecycle({ resumed: this.waitAnew }))
    const onBroken = () => {
      this.stopped.value = true
    }
    core.onClose(startPoller({ wanted: this.wanted, interval: this.interval, isSeen, poll: this.poll, onBroken }))
  }

  /** The original comes first. */
  readonly options: ReadonlySignal<readonly OwnEditionOption[]> = computed(() => {
    const { book, currentTranslation, readableTranslations = [] } = this.core.detail.value ?? {}
    const counts = new Map<string, number>()
    if (book?.isOwner && currentTranslation) {
      counts.set(currentTranslation.targetLocale, currentTranslation.progress.readyUnits)
    }
    for (const { locale, translatedUnits } of readableTranslations) counts.set(locale, translatedUnits)
    const translations = [...counts].map(([locale, translatedUnits]) => ({
      view: 'translated' as const,
      locale,
      translatedUnits,
    }))
    return [{ ...original, translatedUnits: 0 }, ...translations]
  })

  /** Reads on at the same paragraph in another text. */
  readonly select = ({ view, locale }: OwnEdition): void => {
    const { edition, pages, chapter } = this.core
    const chapterId = chapter.peek()?.chapterId
    if (!chapterId || (edition.peek().view === view && edition.peek().locale === locale)) return
    const spot = readerSpotAtParagraph(pages.position.peek()?.anchor.paragraphIndex ?? 0)
    this.forget()
    this.core.setEdition({ view, locale })
    void this.core.goTo({ chapterId, spot })
  }

  /** How the translation fares that the reader has asked for; null when there is nothing to say. */
  readonly notice: ReadonlySignal<Notice | null> = computed(() => {
    const { unit } = this.core.chapter.value ?? {}
    if (!unit || this.core.edition.value.view === 'source') return null
    if (this.finished.get(unit.unitId)) return 'ready'
    const status = unit.view === 'translated' ? null : this.statusOf(unit)
    if (this.stopped.value && isAwaited(status)) return 'stopped'
    return status && status in notices ? notices[status as keyof typeof notices] : null
  })

  /** Shows the finished translation, or asks for it again. */
  readonly tapNotice = (): void => {
    const chapterId = this.core.chapter.peek()?.chapterId ?? ''
    const finished = this.finished.peek(chapterId)
    if (!finished) {
      this.waitAnew()
      return void this.core.refresh.chapter(chapterId)
    }
    const { paragraphIndex = 0 } = this.core.pages.position.peek()?.anchor ?? {}
    this.finished.delete(chapterId)
    this.core.replace(finished, readerSpotAtParagraph(paragraphIndex))
    void this.turns.prepare()
  }

  private statusOf = ({ unitId, translationStatus }: PersonalLibraryUnit) => this.told.get(unitId) ?? translationStatus

  private readonly forget = () => {
    this.finished.clear()
    this.told.clear()
    this.waitAnew()
  }

  private readonly waitAnew = () => {
    this.waitingSince.value = Date.now()
    this.stopped.value = false
  }

  private readonly wanted = (): string | null => {
    const { unit } = this.core.chapter.value ?? {}
    if (!unit || this.stopped.value || this.core.edition.value.view === 'source') return null
    const isMissing = unit.view === 'source' && !this.finished.get(unit.unitId) && isAwaited(this.statusOf(unit))
    return isMissing ? `${unit.unitId} since ${this.waitingSince.value}` : null
  }

  private readonly interval = () => (Date.now() - this.waitingSince.peek() < minute ? 5000 : 15_000)

  private readonly poll = async () => {
    const chapterId = this.core.chapter.peek()?.chapterId
    if (chapterId) await this.core.refresh.chapter(chapterId)
    if (Date.now() - this.waitingSince.peek() >= patience) this.stopped.value = true
  }

  /** Decides on each newer answer for a unit that is open. */
  private readonly holdsBack = ({ unit, ...answer }: OwnChapter, { unit: shown }: OwnChapter): boolean => {
    if (unit.view === 'translated' && shown.view === 'source') {
      this.finished.set(unit.unitId, { ...answer, unit })
      return true
    }
    this.told.set(unit.unitId, unit.translationStatus)
    return unit.view === shown.view && unit.body === shown.body
  }
}
