import { computed, type ReadonlySignal, signal } from '@preact/signals'
import type { PersonalLibraryBookDetail, PersonalLibraryReadingState } from '../../../api/own-books/library-book'
import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import type { PersonalLibraryReaderArgs } from '../../../common/route-arguments/personal-library-reader-args'
import { developerLog } from '../../../core/developer-log'
import { find } from '../../../core/registry'
import { asFailure } from '../../../platform/failure'
import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { textNow } from '../../../text/use-text'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { type ReaderPlace, readerBodyLength, readerSpotAtShare } from '../reader-place'
import type { OwnBook } from './own-book'
import { spotInUnit } from './own-chapter'
import { isSameOwnPlace, ownPlaceOf } from './own-places'
import { original } from './own-texts'
import { resolveBookmarkPosition } from './unit-bookmarks'
import { resolveHighlightAnchor } from './unit-highlights'

type Detail = PersonalLibraryBookDetail
type State = PersonalLibraryReadingState
type Options = PersonalLibraryReaderArgs['options']

/**
 * Opens an own book where the route says, or where its reader left it. What the device has of it opens at once; when
 * another device was further on since, the reader is brought there, or asked once they have moved.
 */
export class OwnOpening {
  private readonly library = find(personalLibrarySession)
  /** How often the reader had moved when they were brought to a place that nobody needs to save. */
  private readonly broughtAt = signal<number | null>(null)
  /** The server may know a later place. */
  private readonly unsure = signal(false)
  /** Obeyed once; later loads return to where the reader is. */
  private route: Options | null

  constructor(
    private readonly core: OwnBook,
    { options }: PersonalLibraryReaderArgs,
  ) {
    this.route = options
    core.reload = () => void this.open({ isFresh: true })
  }

  /** There is no news in where the reader is. */
  readonly isAtRest: ReadonlySignal<boolean> = computed(() => this.broughtAt.value === this.core.pages.moves.value)

  /** Another device may have read on: nothing is saved before that is known. */
  get isUnsure(): ReadonlySignal<boolean> {
    return this.unsure
  }

  /** The reader's place was saved all the same: it counts, whatever another device has told before. */
  readonly settle = (): void => {
    this.unsure.value = false
  }

  /** Tries again what has failed. */
  readonly retry = (): void => {
    const { wanted, detail } = this.core
    if (wanted && detail.peek()) void this.core.goTo(wanted)
    else void this.open()
  }

  async open({ isFresh = false } = {}): Promise<void> {
    const { core, library } = this
    const { bookId } = core
    if (core.isLost.peek()) return
    core.clear()
    const isCurrent = core.guard()
    const wantedId = this.route?.unitId
    void library.catalogue.loadCapabilities()
    try {
      const kept = isFresh ? null : await library.units.cachedBookDetail(bookId)
      if (!isCurrent()) return
      const isEnough = kept?.book.isOwner && (!wantedId || kept.units.some(({ unitId }) => unitId === wantedId))
      const detail = isEnough ? kept : await library.units.fetchBookDetail(bookId)
      if (!isCurrent()) return
      library.offline.prioritizeBook(bookId)
      this.unsure.value = detail === kept && !wantedId
      await this.show(detail)
      if (detail === kept && isCurrent()) await this.follow(detail.book.readingState, isCurrent)
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (isCurrent() && !core.meetRefusal(failure)) core.fail(failure)
    }
  }

  private async show(detail: Detail): Promise<void> {
    const { core, route } = this
    const { units, book } = detail
    const isThere = (unitId: string | null | undefined) => units.some((unit) => unit.unitId === unitId)
    const named = route?.unitId && isThere(route.unitId) ? placeNamedBy(route.unitId, route) : null
    const wanted = core.wanted && isThere(core.wanted.chapterId) ? core.wanted : null
    const left = isThere(book.readingState?.unitId) ? placeLeftAt(book.readingState, detail) : null
    const place = wanted ?? named ?? left ?? (units[0] ? { chapterId: units[0].unitId, spot: 'start' } : null)
    this.route = null
    core.wanted = null
    core.showDetail(detail)
    // What the route names within a unit is told in its original.
    if (!wanted && (!named || named.spot === 'start')) this.chooseEdition(detail)
    if (place) await core.goTo(place)
    else core.endLoading()
    this.broughtAt.value = named ? null : core.pages.moves.peek()
  }

  /** A book that was left in a translation opens in it. */
  private chooseEdition({ book, translations, readableTranslations }: Detail): void {
    const { viewMode, viewLocale = null } = book.readingState ?? {}
    const isThere =
      translations.some(({ targetLocale }) => targetLocale === viewLocale) ||
      readableTranslations.some(({ locale }) => locale === viewLocale)
    const isTranslated = viewMode === 'translated' && viewLocale && isThere
    this.core.setEdition(isTranslated ? { view: 'translated', locale: viewLocale } : original)
  }

  /** The reader has the text already. Another device may have read on meanwhile. */
  private async follow(known: State | null, isCurrent: () => boolean): Promise<void> {
    const { core, library } = this
    try {
      const detail = await library.units.fetchBookDetail(core.bookId)
      if (!isCurrent()) return
      core.showDetail(detail)
      if (this.unsure.peek() && (await this.meetNews(known, detail, isCurrent))) return
      const shownId = core.chapter.peek()?.chapterId
      const [first] = detail.units
      const isShownGone = shownId && core.directory.positionOf(shownId) < 0
      if (isCurrent() && isShownGone && first) await core.goTo({ chapterId: first.unitId, spot: 'start' })
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (!isCurrent() || core.meetRefusal(failure)) return
      developerLog('OwnOpening', 'what other devices have read is not known', failure)
    } finally {
      if (isCurrent()) this.unsure.value = false
    }
  }

  /** Goes where another device was since, unless the reader has moved here and wants to stay. Returns whether it went. */
  private async meetNews(known: State | null, detail: Detail, isCurrent: () => boolean): Promise<boolean> {
    const { core, library } = this
    const { readingState: told } = detail.book
    const unit = detail.units.find(({ unitId }) => unitId === told?.unitId)
    const isNews = timeOf(told) > timeOf(known) && !isSameOwnPlace(told, known)
    if (!told || !unit || !isNews || isSameOwnPlace(told, ownPlaceOf(core))) return false
    if (!this.isAtRest.peek()) {
      const text = textNow(PersonalLibraryText)
      const follows = await VarnelSheet.confirm({
        title: text.progressConflictTitle,
        message: text.progressConflictMessage({ chapter: text.unitLabel(unit.title.trim(), unit.unitNo) }),
        confirmLabel: text.progressConflictJump,
        cancelLabel: text.progressConflictKeep,
        closeWhen: core.isLost,
      })
      if (!isCurrent()) return true
      const place = follows ? null : ownPlaceOf(core)
      if (place) void library.places.saveReadingState(core.bookId, place)
      if (!follows) return false
    }
    const place = placeLeftAt(told, detail)
    this.chooseEdition(detail)
    if (place) await core.goTo(place)
    this.broughtAt.value = core.pages.moves.peek()
    return true
  }
}

const timeOf = (state: State | null) => state?.clientUpdatedAt?.getTime() ?? 0

function placeNamedBy(chapterId: string, { anchor, highlight, bookmarkPosition }: Options): ReaderPlace {
  if (!anchor && !highlight && !bookmarkPosition) return { chapterId, spot: 'start' }
  const spot = spotInUnit(({ map }) => {
    if (bookmarkPosition) return resolveBookmarkPosition(map, bookmarkPosition)
    if (highlight) return resolveHighlightAnchor(map, highlight)
    const { paragraphIndex: protocolIndex, charStart: offset } = anchor!
    return map.resolveProtocolAnchor({ protocolIndex, offset })
  })
  return { chapterId, spot }
}

/** Characters count in one text only: in another one, the share that was read tells the place. */
function placeLeftAt(state: State | null, { units }: Detail): ReaderPlace | null {
  const index = units.findIndex(({ unitId }) => unitId === state?.unitId)
  if (!state?.unitId || index < 0) return null
  const { offset, progressRatio, viewMode, viewLocale } = state
  const spot = spotInUnit((chapter) => {
    const { view, locale } = chapter.unit
    const isSameText = view === viewMode && (view === 'source' || locale === viewLocale)
    const length = readerBodyLength(chapter)
    const share = isSameText && offset > 0 && length > 0 ? offset / length : progressRatio * units.length - index
    const found = readerSpotAtShare(Math.min(Math.max(share, 0), 1))
    return typeof found === 'function' ? found(chapter) : found
  })
  return { chapterId: state.unitId, spot }
}
