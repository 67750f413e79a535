import { ReaderAnnotationScope } from '../../api/reader/annotation-scope'
import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import type { ReaderHighlight, ReaderHighlightCreateRequest } from '../../api/reader/highlight'
import { openCorrectionFeedback } from '../../common/correction-feedback'
import { placeReaderHighlight, readerHighlightSegments } from '../../common/marks/place-highlight'
import { shareQuote } from '../../common/share'
import { Behavior } from '../../core/behavior'
import { isGuest } from '../../core/present-account'
import { BackendApiError } from '../../net/backend-api-error'
import { Failure } from '../../platform/failure'
import { VarnelReaderHighlightText } from '../../text/groups/reader/highlight-text'
import { textNow } from '../../text/use-text'
import type { ReaderHighlightSheetHost } from '../engine/highlights/highlight-sheet-host'
import type { ReaderTextSelection } from '../engine/selection/text-selection'
import type { ReaderHighlightMark } from '../engine/values/highlight-mark'
import { BookHighlights } from './book-highlights'
import { type PlacedHighlights, placeHighlights, variantAt } from './highlight-marks'
import { perChapter } from './per-chapter'
import type { ReaderCore } from './reader-core'
import { type ReaderSpot, readerParagraphAt } from './reader-place'
import type { ReaderTurns } from './reader-turns'

type Chapter = ReaderChapterResponse

const nothing: PlacedHighlights = { marks: [], moved: [], isOutdated: false, lacksNews: false }

/** What the reader has marked in the open work: on the same words in every edition of it. */
export class ReaderHighlights extends BookHighlights<Chapter> {
  private readonly placedIn: (chapterId: string) => PlacedHighlights
  /** Texts that were older than a highlight, and were asked for again. */
  private readonly rechecked = new Set<string>()

  constructor(
    private readonly core: ReaderCore,
    turns: ReaderTurns,
  ) {
    super(core, turns, ReaderAnnotationScope.work(core.workId), () => !isGuest())
    this.placedIn = perChapter(
      core.pages,
      (chapter) => placeHighlights(chapter, this.session.within(this.scope, chapter.chapterId)),
      nothing,
    )
    core.watch(
      () => this.placedIn(core.chapter.value?.chapterId ?? ''),
      (placed) => this.tell(placed),
    )
  }

  readonly marksFor = (chapterId: string): readonly ReaderHighlightMark[] => this.placedIn(chapterId).marks

  protected override requestsOf(
    chapter: Chapter,
    { chapterId, spans }: ReaderTextSelection,
  ): readonly ReaderHighlightCreateRequest[] {
    const segments = readerHighlightSegments(chapter.paragraphs, spans)
    const groupId = segments.length > 1 ? crypto.randomUUID() : null
    const { locale: sourceLocale, projectionId, sourceVersion } = chapter
    return segments.map(({ start, end, text, ...segment }) => ({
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
  }

  protected override meetRefusal(thrown: unknown, chapterId: string): void {
    if (thrown instanceof BackendApiError && thrown.isChapterSourceChanged) void this.core.refresh.chapter(chapterId)
  }

  override trackCreated(highlight: ReaderHighlight): void {
    const group = this.session.group(highlight)
    const properties = {
      has_note: group.some(({ hasNote }) => hasNote),
      color: this.find(highlight.highlightId)?.colorKey ?? 'yellow',
      chars: group.reduce((sum, { selectedText }) => sum + selectedText.length, 0),
    }
    Behavior.track('highlight_create', { workId: this.core.workId, chapterId: highlight.chapterId, properties })
  }

  override textOf({ chapterId, spans }: ReaderTextSelection): string {
    const chapter = this.core.pages.find(chapterId)
    return readerHighlightSegments(chapter?.paragraphs ?? [], spans)
      .map(({ text }) => text)
      .join('\n')
  }

  readonly share = (chapterId: string, quote: string, kind: 'highlight' | 'other'): Promise<void> => {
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

  override get sheetHost(): ReaderHighlightSheetHost {
    return {
      ...super.sheetHost,
      delete: async (highlight) => {
        const had_note = this.session.group(highlight).some(({ hasNote }) => hasNote)
        const sent = await this.session.deleteGroup(highlight)
        if (sent.end === 'done')
          Behavior.track('highlight_delete', { workId: this.core.workId, properties: { had_note } })
        return sent
      },
      share: (highlight, text) => this.share(highlight.chapterId, text, 'highlight'),
    }
  }

  protected override spotOf(highlight: ReaderHighlight): ReaderSpot {
    const { paragraphIndex } = highlight
    return (chapter) => {
      const paragraph = readerParagraphAt(chapter, paragraphIndex)
      if (!paragraph || highlight.anchorStatus === 'orphaned') return 'start'
      return { paragraphIndex, charStart: placeReaderHighlight(highlight, paragraph).start }
    }
  }

  private get workTitle() {
    const { work, chapter } = this.core
    return work.peek()?.title ?? chapter.peek()?.title ?? ''
  }

  protected readonly chapterLabelOf = (chapterId: string): string => {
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
