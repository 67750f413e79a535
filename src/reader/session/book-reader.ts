import { computed, type ReadonlySignal } from '@preact/signals'
import { find } from '../../core/registry'
import type { ReaderResume } from '../../core/storage/reader-resume'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import type { BookTurns } from './book-turns'
import { readerFontLibrary } from './fonts/font-library'
import { ReaderFont } from './fonts/reader-font'
import type { OpenBook } from './open-book'
import type { ReaderBar } from './reader-bar'
import { ReaderBrightness } from './reader-brightness'
import { ReaderPanels } from './reader-panels'
import { keepReaderResume } from './resume-marker'

/** What every open reader has, whatever kind of book is in it. */
export abstract class BookReader<Book extends OpenBook = OpenBook> extends PageController {
  abstract readonly turns: BookTurns
  abstract readonly bar: ReaderBar
  readonly panels: ReaderPanels
  readonly brightness = new ReaderBrightness()

  constructor(
    readonly core: Book,
    /** Opens the same book again at the next start, when the app was left in it. */
    private readonly resume: ReaderResume,
  ) {
    super()
    this.onClose(() => core.close())
    this.onClose(() => this.brightness.close())
    this.panels = new ReaderPanels(core)
    this.followTypeface()
  }

  /** There is something to read. */
  readonly hasText: ReadonlySignal<boolean> = computed(() => Boolean(this.core.chapter.value?.paragraphs.length))

  /** Something else stands over the text, such as the end of what may be read. */
  get isCovered(): boolean {
    return false
  }

  /** The bar belongs to the text: not while something else is open over it, or there is none. */
  readonly showsProgressBar: ReadonlySignal<boolean> = computed(() => {
    const { directory, failure } = this.core
    return failure.value === null && this.panels.panel.value === null && directory.chapters.value.length > 0
  })

  /** So do the things that can be done with the page in view. */
  readonly showsPageActions: ReadonlySignal<boolean> = computed(
    () => this.hasText.value && this.panels.panel.value === null && !this.isCovered,
  )

  protected override onReady(): void {
    this.onClose(keepReaderResume(this, this.resume))
  }

  override handleBack(): boolean {
    return this.core.pages.selection.clearIfAny() || this.panels.back()
  }

  /** No other page lies over the reader; sheets may. */
  protected readonly isInFront = (): boolean => navigator.topPage.peek()?.controller === this

  /** Somebody can see the text. */
  protected readonly isInSight = (): boolean =>
    !document.hidden && navigator.top.peek()?.controller === this && this.panels.panel.peek() === null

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
}
