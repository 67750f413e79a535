import { readerWorkApi } from '../../api/works/reader-work-api'
import { TippableWorks } from '../../common/coins/tippable-works'
import type { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { readerEventReporter } from '../../common/works/reader-event-reporter'
import { Behavior } from '../../core/behavior'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { i18nService } from '../../text/i18n-service'
import { BookReader } from './book-reader'
import { ReaderActivity } from './reader-activity'
import { ReaderBar } from './reader-bar'
import { ReaderBookmarks } from './reader-bookmarks'
import { ReaderCoins } from './reader-coins'
import { ReaderComments } from './reader-comments'
import { ReaderCore } from './reader-core'
import { ReaderExplain } from './reader-explain'
import { ReaderHighlights } from './reader-highlights'
import { ReaderLinks } from './reader-links'
import { ReaderOpening } from './reader-opening'
import { ReaderProgress } from './reader-progress'
import { ReaderRetranslation } from './reader-retranslation'
import { ReaderSearch } from './reader-search'
import { ReaderTerms } from './reader-terms'
import { ReaderTranslations } from './reader-translations'
import { ReaderTrial } from './reader-trial'
import { ReaderTurns } from './reader-turns'

const minute = 60_000

/** One open work: the core, and around it a class for each matter of reading. Handed down to all that it shows. */
export class ReaderController extends BookReader<ReaderCore> {
  readonly opening: ReaderOpening
  readonly turns: ReaderTurns
  readonly links: ReaderLinks
  readonly trial: ReaderTrial
  readonly coins: ReaderCoins
  readonly tips = new TippableWorks(this.latest())
  readonly translations: ReaderTranslations
  readonly bar: ReaderBar
  readonly progress: ReaderProgress
  readonly highlights: ReaderHighlights
  readonly bookmarks: ReaderBookmarks
  readonly comments: ReaderComments
  readonly terms: ReaderTerms
  readonly explain: ReaderExplain
  readonly search: ReaderSearch
  readonly retranslation: ReaderRetranslation

  constructor(args: ReaderRouteArgs) {
    super(new ReaderCore(args), { id: args.workId, personal: false })
    this.opening = new ReaderOpening(this.core, args)
    this.turns = new ReaderTurns(this.core, this.followActivity())
    this.links = new ReaderLinks(this.core, this.turns)
    this.trial = new ReaderTrial(this.core)
    this.coins = new ReaderCoins(this.core, this.opening)
    this.translations = new ReaderTranslations(this.core, this.turns, this.isInFront)
    this.bar = new ReaderBar(this.core, this.translations.readiness)
    this.progress = new ReaderProgress(this.core, this.opening)
    this.highlights = new ReaderHighlights(this.core, this.turns)
    this.bookmarks = new ReaderBookmarks(this.core)
    this.comments = new ReaderComments(this.core, this, args)
    this.explain = new ReaderExplain(this.core, this.highlights)
    this.retranslation = new ReaderRetranslation(this.core)
    this.search = this.searchWork()
    this.terms = new ReaderTerms(this.core, this.progress, this.panels, this.latest())
    this.watch(
      () => this.core.work.value,
      (work) => this.tips.set(work ? [work] : []),
    )
    this.latest().onAccountChange(this.opening.openForAccount)
    this.followLanguage()
    this.onClose(listenToLifecycle({ paused: this.leave, resumed: this.comeBack }))
    void this.opening.open()
  }

  override get isCovered(): boolean {
    return this.core.barrier.value !== null
  }

  private searchWork(): ReaderSearch {
    const { core, highlights, translations, turns } = this
    const api = find(readerWorkApi)
    return new ReaderSearch(core, turns, highlights, this.latest(), {
      ask: (words, { isSource, locale }) =>
        api.searchWorkContent(core.workId, words, isSource ? 'source' : 'auto', locale ?? ''),
      scope: () => ({
        locale: translations.targetLocale.peek()?.trim() || null,
        isSource: translations.isReadingOriginal.peek(),
      }),
    })
  }

  private followActivity(): ReaderActivity {
    const { workId, barrier } = this.core
    const storage = find(localStorageService)
    Behavior.track('read_start', { workId })
    return new ReaderActivity(this.core, {
      bookId: workId,
      isInSight: this.isInSight,
      isPaused: () => barrier.peek() !== null,
      send: async (event) => {
        if (storage.userId) await find(readerEventReporter).send({ ...event }, storage.userId)
      },
    })
  }

  /** Works are shown in the language of the interface, or in one that was set beside it. */
  private followLanguage() {
    const { localeRevision, contentLocaleRevision } = find(i18nService)
    this.watch(
      () => localeRevision.value + contentLocaleRevision.value,
      () => {
        this.progress.flush()
        void this.opening.reopen()
      },
    )
  }

  private leftAt = Number.POSITIVE_INFINITY

  private readonly leave = () => {
    this.leftAt = Date.now()
  }

  /** What was open for hours may have changed meanwhile. */
  private readonly comeBack = () => {
    const away = Date.now() - this.leftAt
    const chapterId = this.core.chapter.peek()?.chapterId
    if (!chapterId || away < 15 * minute) return
    void this.core.refresh.chapter(chapterId)
    if (away >= 12 * 60 * minute) void this.core.refreshWork()
  }
}
