import { computed, type ReadonlySignal } from '@preact/signals'
import { ReaderAnnotationScope } from '../../api/reader/annotation-scope'
import type { ReaderHighlight } from '../../api/reader/highlight'
import { openCorrectionFeedback } from '../../common/correction-feedback'
import { placeReaderHighlight, readerHighlightSegments } from '../../common/marks/place-highlight'
import { readerHighlightSession } from '../../common/marks/reader-highlight-session'
import { shareQuote } from '../../common/share'
import { Behavior } from '../../core/behavior'
import { isGuest } from '../../core/present-account'
import { find } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { Failure } from '../../platform/failure'
import { VarnelReaderHighlightText } from '../../text/groups/reader/highlight-text'
import { textNow } from '../../text/use-text'
import { findReaderHighlight } from '../engine/highlights/find-highlight'
import type { ReaderHighlightSheetHost } from '../engine/highlights/highlight-sheet-host'
import type { ReaderTextSelection } from '../engine/selection/text-selection'
import { type ReaderHighlightEntry, readerHighlightEntriesOf } from '../engine/values/highlight-entry'
import type { ReaderHighlightMark } from '../engine/values/highlight-mark'
import { type PlacedHighlights, placeHighlights, variantAt } from './highlight-marks'
import { perChapter } from './per-chapter'
import type { ReaderCore } from './reader-core'
import { readerParagraphAt } from './reader-place'
import type { ReaderTurns } from './reader-turns'

const nothing: PlacedHighlights = { marks: [], moved: [], isOutdated: false, lacksNews: false }

/** What the reader has marked in the open work: on the same words in every edition of it. */
export class ReaderHighlights {
  private readonly session = find(readerHighlightSession)
  private readonly scope: ReaderAnnotationScope
  private readonly placedIn: (chapterId: string) => PlacedHighlights
  /** Texts that were older than a highlight, and were asked for again. */
  private readonly rechecked = new Set<string>()

  constructor(
    private readonly core: ReaderCore,
    private readonly turns: ReaderTurns,
  ) {
    this.scope = ReaderAnnotationScope.work(core.workId)
    this.placedIn = perChapter(
      core.pages,
      (chapter) => placeHighlights(chapter, this.session.within(this.scope, chapter.chapterId)),
      nothing,
    )
    // Others may have marked something since, on another device.
    const bringNews = () => {
      const isKnown = this.session.of(this.scope) !== null && !this.failure.peek()
      void (isKnown ? this.session.feed.sync() : this.load())
    }
    bringNews()
    core.onClose(listenToLifecycle({ resumed: bringNews }))
    // The server may want all devices to begin anew, and another account has marks of its own.
    const isMissing = () => !isGuest() && !this.session.of(this.scope) && !this.isLoading.value && !this.failure.value
    core.watch(isMissing, (isMissing) => isMissing && void this.load())
    core.watch(
      () => this.placedIn(core.chapter.value?.chapterId ?? ''),
      (placed) => this.tell(placed),
    )
  }

  readonly isLoading: ReadonlySignal<boolean> = computed(() => this.session.isLoading(this.scope))

  readonly failure: ReadonlySignal<Failure | null> = computed(() => this.session.failureOf(this.scope))

  readonly load = async (): Promise<void> => {
    if (!isGuest()) await this.session.feed.ensure(this.scope, { force: true })
  }

  /** What a page draws. */
  readonly marksFor = (chapterId: string): readonly ReaderHighlightMark[] => this.placedIn(chapterId).marks

  /** All highlights of the work for a list of them; null before they are known. */
  readonly entries: ReadonlySignal<readonly ReaderHighlightEntry[] | null> = computed(() => {
    const all = this.session.of(this.scope)
    const { positionOf } = this.core.directory
    const orderOf = (chapterId: string) => {
      const position = positionOf(chapterId)
      return position < 0 ? null : position
    }
    return all && readerHighlightEntriesOf(all, this.chapterLabelOf, orderOf)
  })

  /** Highlights the selected words, paragraph by paragraph. Null where there was nothing but blanks. */
  readonly create = async (selection: ReaderTextSelection): Promise<ReaderHighlight | null> => {
    const { chapterId, spans } = selection
    const chapter = this.core.pages.find(chapterId)
    if (!chapter) return null
    const segments = readerHighlightSegments(chapter.paragraphs, spans)
    const groupId = segments.length > 1 ? crypto.randomUUID() : null
    const { locale: sourceLocale, projectionId, sourceVersion } = chapter
    const requests = segments.map(({ start, end, text, ...segment }) => ({
      ...segment,
      clientId: crypto.randomUUID(),
      workId: this.core.workId,
      chapterId,
      personalBookId: '',
      personalUnitId: '',
      selectionStartOffset: start,
      selectionEndOffset: end,
      selectedText: text,
      groupId,
      sourceLocale,
      projectionId,
      sourceVersion,
      retranslationVariantId: variantAt(chapter, segment),
    }))
    try {
      const [first = null] = await this.session.create(requests)
      return first
    } catch (thrown) {
      if (thrown instanceof BackendApiError && thrown.isChapterSourceChanged) void this.core.refresh.chapter(chapterId)
      throw thrown
    }
  }

  /** Reports a new highlight once it is known whether it got a note. */
  readonly trackCreated = (highlight: ReaderHighlight): void => {
    const group = this.session.group(highlight)
    const properties = {
      has_note: group.some(({ hasNote }) => hasNote),
      color: this.find(highlight.highlightId)?.colorKey ?? 'yellow',
      chars: group.reduce((sum, { selectedText }) => sum + selectedText.length, 0),
    }
    Behavior.track('highlight_create', { workId: this.core.workId, chapterId: highlight.chapterId, properties })
  }

  readonly find = (id: string): ReaderHighlight | null => findReaderHighlight(this.session.of(this.scope) ?? [], id)

  /** All that one selection marked. */
  readonly group = (highlight: ReaderHighlight): readonly ReaderHighlight[] => this.session.group(highlight)

  readonly textOf = ({ chapterId, spans }: ReaderTextSelection): string => {
    const chapter = this.core.pages.find(chapterId)
    return readerHighlightSegments(chapter?.paragraphs ?? [], spans)
      .map(({ text }) => text)
      .join('\n')
  }

  readonly share = (chapterId: string, quote: string, kind: 'selection_quote' | 'highlight'): Promise<void> => {
    return shareQuote({ workId: this.core.workId, chapterId, title: this.workTitle, quote, kind })
  }

  /** Lets the reader write to us about words that read wrong. */
  readonly correct = (chapterId: string, quote: string, { isTranslation }: { readonly isTranslation: boolean }): void =>
    openCorrectionFeedback({
      workTitle: this.workTitle,
      chapterTitle: this.chapterLabelOf(chapterId),
      quote,
      isTranslation,
    })

  /** What the sheet of a highlight works with. */
  readonly sheetHost: ReaderHighlightSheetHost = {
    highlightById: this.find,
    groupText: (highlight) =>
      this.session
        .group(highlight)
        .map(({ selectedText }) => selectedText)
        .join('\n'),
    groupNote: (highlight) => this.session.group(highlight).find(({ hasNote }) => hasNote)?.noteBody ?? '',
    updateColor: this.session.updateColor,
    updateNote: (highlight, note) => this.session.updateNote(highlight, note.trim()),
    delete: async (highlight) => {
      const had_note = this.session.group(highlight).some(({ hasNote }) => hasNote)
      await this.session.deleteGroup(highlight)
      Behavior.track('highlight_delete', { workId: this.core.workId, properties: { had_note } })
    },
    share: (highlight, text) => this.share(highlight.chapterId, text, 'highlight'),
  }

  /** Goes to the marked words, or to the start of their chapter when they are gone. */
  readonly jumpTo = (highlight: ReaderHighlight): void => {
    const { chapterId, paragraphIndex } = highlight
    void this.turns.openChapter(chapterId, (chapter) => {
      const paragraph = readerParagraphAt(chapter, paragraphIndex)
      if (!paragraph || highlight.anchorStatus === 'orphaned') return 'start'
      const isSameText = placeReaderHighlight(highlight, paragraph)
      return { paragraphIndex, charStart: isSameText.start }
    })
  }

  private get workTitle() {
    const { work, chapter } = this.core
    return work.peek()?.title ?? chapter.peek()?.title ?? ''
  }

  private readonly chapterLabelOf = (chapterId: string): string => {
    const chapter = this.core.directory.chapters.value.find((entry) => entry.chapterId === chapterId)
    if (!chapter) return this.core.pages.find(chapterId)?.title ?? ''
    return chapter.title || textNow(VarnelReaderHighlightText).chapterNo({ no: chapter.chapterNo })
  }

  /** Lets the server know where words have moved, and asks for what doesn't fit together. */
  private tell({ moved, isOutdated, lacksNews }: PlacedHighlights) {
    const { chapterId, sourceVersion } = this.core.chapter.peek() ?? {}
    if (!chapterId || isGuest()) return
    for (const { highlight, place } of moved) {
      this.session.writeAnchor(highlight, place).catch(async (thrown) => {
        if (!(thrown instanceof Failure)) throw thrown
        await this.session.feed.sync()
        await this.core.refresh.chapter(chapterId)
      })
    }
    const version = `${chapterId}@${sourceVersion}`
    if (isOutdated && !this.rechecked.has(version)) {
      this.rechecked.add(version)
      void this.core.refresh.chapter(chapterId)
    }
    if (lacksNews && typeof sourceVersion === 'number') {
      void this.session.feed.refreshForSource(chapterId, sourceVersion)
    }
  }
}
