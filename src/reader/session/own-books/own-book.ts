import { batch, computed, type ReadonlySignal, signal } from '@preact/signals'
import type { PersonalLibraryBookDetail } from '../../../api/own-books/library-book'
import type { ReaderIllustration } from '../../../api/reader/chapter/illustration'
import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import { developerLog } from '../../../core/developer-log'
import { presentAccount } from '../../../core/present-account'
import { find } from '../../../core/registry'
import { BackendApiError } from '../../../net/backend-api-error'
import type { Failure } from '../../../platform/failure'
import { i18nService } from '../../../text/i18n-service'
import { OpenBook } from '../open-book'
import { ReaderPages } from '../reader-pages'
import type { ReaderPlace } from '../reader-place'
import { shownFailure } from '../shown-failure'
import { type OwnChapter, ownChapterOf } from './own-chapter'
import { OwnContents } from './own-contents'
import { type OwnEdition, OwnTexts } from './own-texts'

/**
 * An open book that the reader has imported, or that its owner shares with them. Once it is lost to this reader it stays so:
 * taken back, deleted, or open while another account signed in.
 */
export class OwnBook extends OpenBook<OwnChapter> {
  private readonly library = find(personalLibrarySession)
  private readonly detailSignal = signal<PersonalLibraryBookDetail | null>(null)
  private readonly lost = signal(false)
  /** A directory may be older than the book: it is read anew once. */
  private hasMissedUnit = false
  /** Set by who opens the book: loads its directory anew. */
  reload: () => void = () => {}

  readonly source: OwnTexts
  readonly directory: OwnContents
  // The titles that people give their chapters count them, if anything does.
  readonly pages = new ReaderPages<OwnChapter>({ displayNumberOf: () => 0 })

  constructor(readonly bookId: string) {
    super()
    this.source = new OwnTexts(bookId, () => this.sourceLocale.peek())
    this.directory = new OwnContents(this.detailSignal, this.pages.find)
    const { isLost, capabilities } = this.library.catalogue
    const account = presentAccount()
    this.watch(
      () => isLost(bookId) || capabilities.value?.enabled === false || presentAccount() !== account,
      (isGone) => isGone && this.lose(),
    )
    // The names of chapters without a title are words of the interface.
    this.watch(
      () => find(i18nService).localeRevision.value,
      () => {
        for (const { item } of this.pages.chapters.peek()) {
          this.replace(ownChapterOf(item.unit, this.sourceLocale.peek()))
        }
      },
    )
  }

  /** The book with its directory; null before it is open. */
  get detail(): ReadonlySignal<PersonalLibraryBookDetail | null> {
    return this.detailSignal
  }

  /** Sheets about the book close with it. */
  get isLost(): ReadonlySignal<boolean> {
    return this.lost
  }

  /** Whether the server keeps what this reader marks here. */
  readonly canAnnotate: ReadonlySignal<boolean> = computed(
    () => this.detailSignal.value !== null && this.library.catalogue.capabilities.value?.annotationsEnabled === true,
  )

  readonly sourceLocale: ReadonlySignal<string | null> = computed(() => this.detail.value?.book.sourceLocale || null)

  get edition(): ReadonlySignal<OwnEdition> {
    return this.source.edition
  }

  /** Said before the reader goes somewhere: what was open in another text is gone. */
  setEdition(edition: OwnEdition): void {
    const { view, locale } = this.edition.peek()
    if (edition.view === view && edition.locale === locale) return
    batch(() => {
      this.dropWish()
      this.source.setEdition(edition)
      this.beginLoading()
      this.pages.clear()
    })
  }

  showDetail(detail: PersonalLibraryBookDetail): void {
    this.detailSignal.value = detail
    this.pages.expect(detail.book.title, detail.book.sourceLocale)
  }

  /** Shows the failure in the place of the book. */
  fail(failure: Failure): void {
    developerLog('OwnBook', 'nothing to read', failure)
    this.clear(shownFailure(failure))
  }

  /** Pictures have no address: they are asked for by the unit whose text shows them. */
  readonly pictureOf = ({ sha256 }: ReaderIllustration): Promise<Blob> | null => {
    const owner = this.pages.chapters.peek().find(({ item }) => item.map.hasPicture(sha256))
    return owner ? this.library.pictures.loadIllustration(this.bookId, owner.chapterId, sha256) : null
  }

  override async goTo(place: ReaderPlace): Promise<void> {
    if (!this.lost.peek()) await super.goTo(place)
  }

  override meetRefusal(failure: Failure, place?: ReaderPlace): boolean {
    if (this.library.catalogue.absorbAccessError(this.bookId, failure)) {
      this.lose()
      return true
    }
    const lacksUnit = failure instanceof BackendApiError && failure.code === 'personal_library_unit_not_found'
    if (!place || !lacksUnit || this.hasMissedUnit) return false
    this.hasMissedUnit = true
    this.reload()
    return true
  }

  override isSame({ unit: one }: OwnChapter, { unit: other }: OwnChapter): boolean {
    return JSON.stringify(one) === JSON.stringify(other)
  }

  protected override accepts(): boolean {
    return !this.lost.peek()
  }

  private lose() {
    if (this.lost.peek()) return
    batch(() => {
      this.lost.value = true
      this.detailSignal.value = null
      // Named, so that the next start of the app doesn't lead here again.
      this.clear(new BackendApiError({ code: 'access_denied', message: '' }))
    })
  }
}
