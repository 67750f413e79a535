import { computed, type ReadonlySignal } from '@preact/signals'
import type { ReaderAnnotationScope } from '../../api/reader/annotation-scope'
import type { ReaderHighlight, ReaderHighlightCreateRequest } from '../../api/reader/highlight'
import { readerHighlightSession } from '../../common/marks/reader-highlight-session'
import { typedText } from '../../common/sending/typed-text'
import { find } from '../../core/registry'
import type { Sent } from '../../net/sent'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import type { Failure } from '../../platform/failure'
import { findReaderHighlight } from '../engine/highlights/find-highlight'
import type { ReaderHighlightSheetHost } from '../engine/highlights/highlight-sheet-host'
import type { ReaderTextSelection } from '../engine/selection/text-selection'
import type { ReaderExplainMark } from '../engine/values/explain-mark'
import { type ReaderHighlightEntry, readerHighlightEntriesOf } from '../engine/values/highlight-entry'
import type { ReaderHighlightMark } from '../engine/values/highlight-mark'
import type { ReaderText } from '../engine/values/reader-text'
import type { BookTurns } from './book-turns'
import type { OpenBook } from './open-book'
import type { ReaderSpot } from './reader-place'

interface NewHighlight {
  /** Good for `find` already. */
  readonly id: string
  readonly saved: Promise<Sent<unknown>>
}

/** What the reader has marked in an open book. How marks are tied to its words is told by the kind of book. */
export abstract class BookHighlights<Chapter extends ReaderText = ReaderText> {
  protected readonly session = find(readerHighlightSession)

  constructor(
    protected readonly book: OpenBook<Chapter>,
    private readonly turns: BookTurns<Chapter>,
    protected readonly scope: ReaderAnnotationScope,
    /** Whether this reader has marks here; followed like a signal. */
    private readonly isOffered: () => boolean,
  ) {
    // Others may have marked something since, on another device.
    const bringNews = () => {
      const isKnown = this.session.hasLoaded(scope) && !this.failure.peek()
      void (isKnown ? this.session.feed.sync() : this.load())
    }
    bringNews()
    book.onClose(listenToLifecycle({ resumed: bringNews }))
    // The server may want all devices to begin anew, and another account has marks of its own.
    const isMissing = () => isOffered() && !this.session.of(scope) && !this.isLoading.value && !this.failure.value
    book.watch(isMissing, (isMissing) => isMissing && void this.load())
  }

  readonly isLoading: ReadonlySignal<boolean> = computed(() => this.session.isLoading(this.scope))

  readonly failure: ReadonlySignal<Failure | null> = computed(() => this.session.failureOf(this.scope))

  readonly load = async (): Promise<void> => {
    if (this.isOffered()) await this.session.feed.ensure(this.scope, { force: true })
  }

  /** What a page draws. */
  abstract readonly marksFor: (chapterId: string) => readonly ReaderHighlightMark[]

  /** All highlights of the book for a list of them; null before they are known. */
  readonly entries: ReadonlySignal<readonly ReaderHighlightEntry[] | null> = computed(() => {
    const all = this.session.of(this.scope)
    const { positionOf } = this.book.directory
    const orderOf = (chapterId: string) => {
      const position = positionOf(chapterId)
      return position < 0 ? null : position
    }
    return all && readerHighlightEntriesOf(all, this.chapterLabelOf, orderOf)
  })

  /** Highlights the selected words, paragraph by paragraph. Null where there was nothing but blanks. */
  readonly create = (selection: ReaderTextSelection): NewHighlight | null => {
    const chapter = this.book.pages.find(selection.chapterId)
    const requests = chapter ? this.requestsOf(chapter, selection) : []
    if (!requests[0]) return null
    const saved = this.session.create(requests).then((sent) => {
      if (sent.end === 'refused') this.meetRefusal(sent.failure, selection.chapterId)
      return sent
    })
    return { id: `local:${requests[0].clientId}`, saved }
  }

  /** Called for a new highlight once it is known whether it got a note. */
  trackCreated(_highlight: ReaderHighlight): void {}

  readonly find = (id: string): ReaderHighlight | null => findReaderHighlight(this.session.of(this.scope) ?? [], id)

  /** The selected words as a highlight has them. */
  abstract textOf(selection: ReaderTextSelection): string

  /** What the sheet of a highlight works with. */
  get sheetHost(): Omit<ReaderHighlightSheetHost, 'overlappingExplanation'> {
    const { session } = this
    return {
      highlightById: this.find,
      groupText: (highlight) =>
        session
          .group(highlight)
          .map(({ selectedText }) => selectedText)
          .join('\n'),
      groupNote: (highlight) => session.group(highlight).find(({ hasNote }) => hasNote)?.noteBody ?? '',
      noteDraft: ({ clientId, highlightId }) => typedText(`note.${clientId ?? highlightId}`),
      updateColor: session.updateColor,
      updateNote: (highlight, note) => session.updateNote(highlight, note.trim()),
      delete: session.deleteGroup,
    }
  }

  /** The newest of a chapter's explanations that shares words with a highlight. */
  explainedUnder(highlight: ReaderHighlight, explained: readonly ReaderExplainMark[]): ReaderExplainMark | null {
    const ids = new Set(this.session.group(highlight).map(({ highlightId }) => highlightId))
    const marked = this.marksFor(highlight.containerId).filter(
      ({ id, wholeParagraph }) => ids.has(id) && !wholeParagraph,
    )
    const isUnder = (mark: ReaderExplainMark) =>
      marked.some(
        ({ paragraphIndex, start, end }) =>
          paragraphIndex === mark.paragraphIndex && start < mark.end && mark.start < end,
      )
    return explained.findLast(isUnder) ?? null
  }

  /** Goes to the marked words, or to the start of their chapter when they are gone. */
  readonly jumpTo = (highlight: ReaderHighlight): void =>
    void this.turns.openChapter(highlight.containerId, this.spotOf(highlight))

  protected abstract requestsOf(
    chapter: Chapter,
    selection: ReaderTextSelection,
  ): readonly ReaderHighlightCreateRequest[]
  protected abstract spotOf(highlight: ReaderHighlight): ReaderSpot
  protected abstract readonly chapterLabelOf: (chapterId: string) => string
  /** The server did not take a new highlight. */
  protected abstract meetRefusal(thrown: unknown, chapterId: string): void
}
