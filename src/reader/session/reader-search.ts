import { signal } from '@preact/signals'
import type { ReaderWorkContentSearchItem } from '../../api/works/reader-work-api'
import type { Latest } from '../../core/latest'
import { ReaderHighlightMark } from '../engine/values/highlight-mark'
import type { ReaderText } from '../engine/values/reader-text'
import type { BookHighlights } from './book-highlights'
import type { BookTurns } from './book-turns'
import type { OpenBook } from './open-book'
import { perChapter } from './per-chapter'
import { alignUtf16Offset, readerParagraphAt } from './reader-place'
import { type AskForContent, ReaderContentSearch, type ReaderContentSearchScope } from './search/content-search'

type Chapter = ReaderText
type Found = ReaderWorkContentSearchItem

interface Focus {
  readonly chapterId: string
  readonly mark: ReaderHighlightMark
}

/** How one kind of book is searched. */
interface SearchedBook {
  readonly ask: AskForContent
  /** The text that is read. */
  readonly scope: () => ReaderContentSearchScope
  /** Where a place that the server names is among the words that are shown, if it counts them in another way. */
  readonly shownPlace?: (found: Found, chapter: Chapter) => Found
}

/** Finds words in the open book and brings the reader to them. */
export class ReaderSearch {
  readonly session: ReaderContentSearch
  /** The words that the reader was brought to. */
  private readonly focus = signal<Focus | null>(null)
  /** The reader's highlights in a chapter, and in the same manner the words that were found. */
  readonly marksFor: (chapterId: string) => readonly ReaderHighlightMark[]

  constructor(
    private readonly core: OpenBook,
    private readonly turns: BookTurns,
    highlights: BookHighlights,
    loads: Latest,
    private readonly book: SearchedBook,
  ) {
    this.session = new ReaderContentSearch(book.ask, loads)
    this.marksFor = perChapter(
      core.pages,
      ({ chapterId }) => {
        const own = highlights.marksFor(chapterId)
        const focus = this.focus.value
        return focus?.chapterId === chapterId ? [...own, focus.mark] : own
      },
      [],
    )
    core.onClear(() => {
      this.session.clear()
      this.focus.value = null
    })
  }

  /** Searches the text that is read. */
  readonly prepare = (): void => this.session.prepare(this.book.scope())

  readonly jumpTo = async (told: Found): Promise<void> => {
    const { core } = this
    const { chapterId } = told
    const shownPlace = (chapter: Chapter) => this.book.shownPlace?.(told, chapter) ?? told
    if (chapterId === '') return
    const isOpen = core.guard()
    this.focus.value = null
    const go = (chapter: Chapter) => {
      const found = shownPlace(chapter)
      const place = placeOf(found, chapter)
      this.focus.value = place && { chapterId, mark: ReaderHighlightMark.searchFocus(...place) }
      const paragraph = readerParagraphAt(chapter, found.paragraphIndex)
      if (!paragraph) return 'start'
      const charStart = alignUtf16Offset(paragraph.body, found.charOffset)
      return { paragraphIndex: paragraph.paragraphIndex, charStart }
    }
    await this.turns.openChapter(chapterId, go)
    const shown = core.pages.find(chapterId)
    // A translation has the paragraph, but not the words.
    if (this.session.scope.peek().isSource && shown?.mode === 'translation') return
    if (!shown || told.paragraphIndex < 0 || placeOf(shownPlace(shown), shown)) return
    // The chapter has changed since this device got it.
    await core.refresh.chapter(chapterId)
    if (isOpen() && core.chapter.peek()?.chapterId === chapterId) await this.turns.openChapter(chapterId, go)
  }
}

/** Where the words stand in the chapter; null when they are no longer there. */
function placeOf(found: Found, chapter: Chapter): [paragraphIndex: number, start: number, end: number] | null {
  const { paragraphIndex, charOffset: start, matchLength, snippet, snippetMatchStart, snippetMatchLength } = found
  const body = readerParagraphAt(chapter, paragraphIndex)?.body ?? ''
  const end = start + matchLength
  const isRange = start >= 0 && start < end && end <= body.length
  if (!isRange || alignUtf16Offset(body, start) !== start || alignUtf16Offset(body, end) !== end) return null
  const words = snippet.slice(snippetMatchStart, snippetMatchStart + snippetMatchLength)
  const isTelling = snippetMatchStart >= 0 && snippetMatchLength > 0 && words.length === snippetMatchLength
  if (isTelling && body.slice(start, end).replace(/[\t\n\r]/g, ' ') !== words) return null
  return [paragraphIndex, start, end]
}
