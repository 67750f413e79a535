import { computed, type ReadonlySignal } from '@preact/signals'
import { TippableWorks } from '../../common/coins/tippable-works'
import type { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { i18nService } from '../../text/i18n-service'
import { readerFontLibrary } from './fonts/font-library'
import { ReaderFont } from './fonts/reader-font'
import { ReaderActivity } from './reader-activity'
import { ReaderBar } from './reader-bar'
import { ReaderBookmarks } from './reader-bookmarks'
import { ReaderBrightness } from './reader-brightness'
import { ReaderCoins } from './reader-coins'
import { ReaderComments } from './reader-comments'
import { ReaderCore } from './reader-core'
import { ReaderExplain } from './reader-explain'
import { ReaderHighlights } from './reader-highlights'
import { ReaderLinks } from './reader-links'
import { ReaderOpening } from './reader-opening'
import { ReaderPanels } from './reader-panels'
import { ReaderProgress } from './reader-progress'
import { ReaderRetranslation } from './reader-retranslation'
import { ReaderSearch } from './reader-search'
import { ReaderTerms } from './reader-terms'
import { ReaderTranslations } from './reader-translations'
import { ReaderTrial } from './reader-trial'
import { ReaderTurns } from './reader-turns'
import { keepReaderResume } from './resume-marker'

const minute = 60_000

/** One open reader: the core, and around it a class for each matter of reading. Handed down to all that it shows. */
export class ReaderController extends PageController {
  readonly core: ReaderCore
  readonly opening: ReaderOpening
  readonly turns: ReaderTurns
  readonly links: ReaderLinks
  readonly trial: ReaderTrial
  readonly coins: ReaderCoins
  readonly tips = new TippableWorks(this.latest())
  readonly translations: ReaderTranslations
  readonly bar: ReaderBar
  readonly panels: ReaderPanels
  readonly progress: ReaderProgress
  readonly highlights: ReaderHighlights
  readonly bookmarks: ReaderBookmarks
  readonly comments: ReaderComments
  readonly terms: ReaderTerms
  readonly explain: ReaderExplain
  readonly search: ReaderSearch
  readonly retranslation: ReaderRetranslation
  readonly brightness = new ReaderBrightness()

  constructor(args: ReaderRouteArgs) {
    super()
    const isInFront = () => navigator.topPage.peek()?.controller === this
    this.core = new ReaderCore(args)
    this.onClose(() => this.core.close())
    this.onClose(() => this.brightness.close())
    this.opening = new ReaderOpening(this.core, args)
    const isInSight = () =>
      !document.hidden && navigator.top.peek()?.controller === this && this.panels.panel.peek() === null
    this.turns = new ReaderTurns(this.core, new ReaderActivity(this.core, isInSight))
    this.links = new ReaderLinks(this.core, this.turns)
    this.trial = new ReaderTrial(this.core)
    this.coins = new ReaderCoins(this.core, this.opening)
    this.translations = new ReaderTranslations(this.core, this.turns, isInFront)
    this.bar = new ReaderBar(this.core, this.translations.readiness)
    this.panels = new ReaderPanels(this.core)
    this.progress = new ReaderProgress(this.core, this.opening)
    this.highlights = new ReaderHighlights(this.core, this.turns)
    this.bookmarks = new ReaderBookmarks(this.core)
    this.comments = new ReaderComments(this.core, this, args)
    this.explain = new ReaderExplain(this.core, this.highlights)
    this.retranslation = new ReaderRetranslation(this.core)
    this.search = new ReaderSearch(this.core, this.translations, this.turns, this.highlights, this.latest())
    this.terms = new ReaderTerms(this.core, this.progress, this.panels, this.latest())
    this.watch(
      () => this.core.work.value,
      (work) => this.tips.set(work ? [work] : []),
    )
    this.latest().onAccountChange(this.opening.openForAccount)
    this.followLanguage()
    this.followTypeface()
    this.onClose(listenToLifecycle({ paused: this.leave, resumed: this.comeBack }))
    void this.opening.open()
  }

  /** There is something to read. */
  readonly hasText: ReadonlySignal<boolean> = computed(() => Boolean(this.core.chapter.value?.paragraphs.length))

  /** The bar belongs to the text: not while something else is open over it, or there is none. */
  readonly showsProgressBar: ReadonlySignal<boolean> = computed(() => {
    const { directory, failure } = this.core
    return failure.value === null && this.panels.panel.value === null && directory.chapters.value.length > 0
  })

  /** So do the things that can be done with the page in view. */
  readonly showsPageActions: ReadonlySignal<boolean> = computed(
    () => this.hasText.value && this.panels.panel.value === null && this.core.barrier.value === null,
  )

  protected override onReady(): void {
    this.onClose(keepReaderResume(this, { id: this.core.workId, personal: false }, this.hasText))
  }

  override handleBack(): boolean {
    return this.core.pages.selection.clearIfAny() || this.panels.back()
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

  /** The text is drawn in the fetched face that the reader chose, where it is at hand and has letters for the chapter. */
  private followTypeface() {
    const library = find(readerFontLibrary)
    const { readingOptions } = this.panels
    void library.restore(readingOptions.peek().downloadedFontKey)
    this.watch(
      () => {
        const chapter = this.core.chapter.value
        const font = chapter && library.active(readingOptions.value.downloadedFontKey, chapter.locale)
        return font ? ReaderFont.familyOf(font) : null
      },
      (family) => {
        this.core.pages.layout.downloadedFamily.value = family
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
