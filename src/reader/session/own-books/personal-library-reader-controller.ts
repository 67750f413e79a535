/*
 * Puts together the parts of one open own book around a single shared core and starts loading it.
 * The parts meet mostly through that core: the opening decides which unit and place to go to, the
 * translations exchange texts, and the places save where the reader is once the opening allows it.
 * Search hits and reading times pass through here, since both need converting between how the
 * server counts and what is shown or measured.
 */
import { computed, signal } from '@preact/signals'
import { readerLibraryApi } from '../../../api/own-books/reader-library-api'
import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import type { PersonalLibraryReaderArgs } from '../../../common/route-arguments/personal-library-reader-args'
import { developerLog } from '../../../core/developer-log'
import { find } from '../../../core/registry'
import { asFailure } from '../../../platform/failure'
import { BookReader } from '../book-reader'
import { BookTurns } from '../book-turns'
import { ReaderActivity } from '../reader-activity'
import { ReaderBar } from '../reader-bar'
import { ReaderSearch } from '../reader-search'
import type { ReadingSegment } from '../reading-segments'
import { OwnBook } from './own-book'
import { OwnBookmarks } from './own-bookmarks'
import { asOwnChapter, type OwnChapter } from './own-chapter'
import { OwnComments } from './own-comments'
import { OwnExplain } from './own-explain'
import { OwnHighlights } from './own-highlights'
import { OwnOpening } from './own-opening'
import { OwnPlaces } from './own-places'
import { OwnTranslations } from './own-translations'
import { openToldComment } from './told-comment'

/** One open book that the reader has brought, or that somebody shares with them. */
export class PersonalLibraryReaderController extends BookReader<OwnBook> {
  readonly opening: OwnOpening
  readonly turns: BookTurns<OwnChapter>
  readonly translations: OwnTranslations
  readonly bar: ReaderBar
  readonly highlights: OwnHighlights
  readonly bookmarks: OwnBookmarks
  readonly explain: OwnExplain
  readonly comments: OwnComments
  readonly search: ReaderSearch
  readonly places: OwnPlaces
  /** How much of each stretch of reading the server was told of. */
  private readonly toldTimes = new Map<string, number>()

  constructor(args: PersonalLibraryReaderArgs) {
    super(new OwnBook(args.bookId), { id: args.bookId, personal: true })
    const { core } = this
    // Made before the places, which watch whether it is unsure and save nothing until then, except
    // as the last thing on closing or pausing.
    this.opening = new OwnOpening(core, args)
    this.turns = new BookTurns(core)
    this.translations = new OwnTranslations(core, this.turns, this.isInFront)
    // -1 while the directory has no chapters.
    const lastReachable = computed(() => core.directory.chapters.value.length - 1)
    this.bar = new ReaderBar(core, { lastReachable, boundaryKind: signal('none') })
    this.highlights = new OwnHighlights(core, this.turns)
    this.bookmarks = new OwnBookmarks(core)
    this.explain = new OwnExplain(core, this.highlights)
    this.comments = new OwnComments(core, this)
    openToldComment(core, this.comments, args.options)
    // Reads the turns and highlights from this object, so both must have been assigned by now.
    this.search = this.searchBook()
    this.places = new OwnPlaces(core, this.opening)
    new ReaderActivity(core, { bookId: args.bookId, isInSight: this.isInSight, send: this.tellTime })
    // Comes last: it clears the core before its first wait, and the translations hook into that
    // clearing when they are made. It meets its own failures, so nothing waits for it here.
    void this.opening.open()
  }

  override get isCovered(): boolean {
    return this.core.isLost.value
  }

  /** The original, whatever is read: the server searches nothing else. */
  private searchBook(): ReaderSearch {
    const { core, highlights, turns } = this
    const { catalogue, runBookRequest } = find(personalLibrarySession)
    const search = (words: string) => {
      const { ask } = find(readerLibraryApi).searchContent(core.bookId, catalogue.capabilities.peek(), words)
      return { kept: () => null, ask: () => runBookRequest(core.bookId, ask) }
    }
    return new ReaderSearch(core, turns, highlights, this.latest(), {
      ask: search,
      scope: () => ({ locale: core.sourceLocale.peek(), isSource: true }),
      shownPlace: (found, chapter) => {
        const { map, unit } = asOwnChapter(chapter)
        // A hit counts in stored paragraphs of the original. If stored paragraph 1 is shown as
        // words, picture, words, a hit in paragraph 3 at 12 lands in shown paragraph 5 at 12.
        // Characters of the original mean nothing in a translation, so there the hit leads to the
        // beginning of the like paragraph, or of the nearest one before it.
        const { paragraphIndex: protocolIndex, charOffset } = found
        const place =
          unit.view === 'translated'
            ? map.likeOf(protocolIndex)
            : map.resolveProtocolAnchor({ protocolIndex, offset: charOffset })
        return { ...found, paragraphIndex: place.paragraphIndex, charOffset: place.charStart }
      },
    })
  }

  /** The server adds up what it is told, so each moment is told once; a lost one stays lost. */
  private readonly tellTime = async ({ chapter_id, metadata }: ReadingSegment) => {
    const { session_id, active_ms_total } = metadata
    // Totals grow within a session: 30000 and then 45000 are told as 30000 and 15000.
    const time = active_ms_total - (this.toldTimes.get(session_id) ?? 0)
    // Noted before the request goes out, so that a call arriving meanwhile doesn't count the same
    // stretch again.
    this.toldTimes.set(session_id, active_ms_total)
    if (time <= 0 || this.core.isLost.peek()) return
    try {
      await find(readerLibraryApi).recordReadingSegment(this.core.bookId, chapter_id, time)
    } catch (thrown) {
      const failure = asFailure(thrown)
      // A refusal that the core deals with needs no log; other failures leave reading undisturbed.
      if (!this.core.meetRefusal(failure)) {
        developerLog('PersonalLibraryReaderController', '个人书阅读时长上报失败', failure)
      }
    }
  }
}
