/*
 * Adapts the shared highlight handling to own books, whose words are addressed by unit and stored
 * paragraph. A selection is turned into drafts, from which both its text and the create requests
 * are made; in the other direction, kept highlights become marks on a chapter or a spot to jump
 * to. Marks, drafts and the offer to mark depend on the same test of the chapter. Refusals,
 * whether from the shared failure signal or from a change in the sheet, end up at the book's core.
 */
import { ReaderAnnotationScope } from '../../../api/reader/annotation-scope'
import type { ReaderHighlight, ReaderHighlightCreateRequest } from '../../../api/reader/highlight'
import type { Sent } from '../../../net/sent'
import type { Failure } from '../../../platform/failure'
import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { textNow } from '../../../text/use-text'
import type { ReaderHighlightSheetHost } from '../../engine/highlights/highlight-sheet-host'
import type { ReaderTextSelection } from '../../engine/selection/text-selection'
import type { ReaderHighlightMark } from '../../engine/values/highlight-mark'
import { BookHighlights } from '../book-highlights'
import type { BookTurns } from '../book-turns'
import { perChapter } from '../per-chapter'
import type { ReaderSpot } from '../reader-place'
import type { OwnBook } from './own-book'
import { type OwnChapter, spotInUnit } from './own-chapter'
import { highlightDraftsOf, placeHighlight, resolveHighlightAnchor } from './unit-highlights'

/** What the reader has marked in an own book. Only its original can be marked. */
export class OwnHighlights extends BookHighlights<OwnChapter> {
  readonly marksFor: (unitId: string) => readonly ReaderHighlightMark[]

  constructor(
    private readonly core: OwnBook,
    turns: BookTurns<OwnChapter>,
  ) {
    // These arguments use the parameter `core`, because `this.core` isn't set until `super` has
    // returned.
    super(core, turns, ReaderAnnotationScope.personalBook(core.bookId), () => core.canAnnotate.value)
    this.marksFor = perChapter(
      core.pages,
      (chapter) =>
        (this.canMark(chapter) ? this.session.within(this.scope, chapter.chapterId) : []).flatMap((highlight) =>
          markOf(highlight, chapter),
        ),
      [],
    )
    // The failure may also go back to null, which is nothing to report.
    core.watch(
      () => this.failure.value,
      (failure) => failure && core.meetRefusal(failure),
    )
    core.watch(
      () => core.isLost.value,
      () => this.session.evict(this.scope),
    )
  }

  /** Whether the words of a unit can be marked as they are shown. */
  readonly isOfferedIn = (unitId: string): boolean => {
    const chapter = this.core.pages.find(unitId)
    return chapter !== null && this.canMark(chapter)
  }

  /**
   * One line per draft, and an empty string where the chapter can't be marked.
   */
  override textOf(selection: ReaderTextSelection): string {
    return this.draftsOf(selection)
      .map(({ selectedText }) => selectedText)
      .join('\n')
  }

  /**
   * Changes made in the sheet are wrapped so that their refusals reach the core too.
   */
  override get sheetHost(): Omit<ReaderHighlightSheetHost, 'overlappingExplanation'> {
    const host = super.sheetHost
    return {
      ...host,
      updateColor: this.guarded(host.updateColor),
      updateNote: this.guarded(host.updateNote),
      delete: this.guarded(host.delete),
    }
  }

  protected override requestsOf(
    { chapterId }: OwnChapter,
    selection: ReaderTextSelection,
  ): readonly ReaderHighlightCreateRequest[] {
    const drafts = this.draftsOf(selection)
    // A selection over two paragraphs gives two requests with the same group id but separate
    // client ids. A single draft needs no group.
    const groupId = drafts.length > 1 ? crypto.randomUUID() : null
    return drafts.map((draft) => ({
      ...draft,
      clientId: crypto.randomUUID(),
      workId: '',
      chapterId: '',
      paragraphId: '',
      personalBookId: this.core.bookId,
      personalUnitId: chapterId,
      groupId,
      sourceLocale: this.core.sourceLocale.peek(),
      projectionId: null,
      sourceVersion: null,
      retranslationVariantId: null,
    }))
  }

  /** A translation doesn't have the words themselves. */
  protected override spotOf = (highlight: ReaderHighlight): ReaderSpot =>
    spotInUnit(({ map, unit }) =>
      unit.view === 'translated' && highlight.anchorStatus !== 'orphaned'
        ? map.likeOf(highlight.paragraphIndex)
        : resolveHighlightAnchor(map, highlight),
    )

  /**
   * The label is empty while the directory is missing or doesn't list the unit.
   */
  protected override readonly chapterLabelOf = (unitId: string): string => {
    const unit = this.core.detail.value?.units.find((unit) => unit.unitId === unitId)
    return unit ? textNow(PersonalLibraryText).unitLabel(unit.title.trim(), unit.unitNo) : ''
  }

  protected override meetRefusal(failure: Failure): void {
    this.core.meetRefusal(failure)
  }

  /**
   * Needs the right to annotate, the original in view and a map that isn't empty. In a translation
   * the marks and drafts therefore come out empty, while the highlights themselves are kept.
   */
  private canMark = ({ unit, map }: OwnChapter) => this.core.canAnnotate.value && unit.view === 'source' && !map.isEmpty

  private draftsOf({ chapterId, spans }: ReaderTextSelection) {
    // An unloaded unit gives no drafts, just as one that can't be marked.
    const chapter = this.core.pages.find(chapterId)
    return chapter && this.canMark(chapter) ? highlightDraftsOf(chapter.map, spans) : []
  }

  /** A refusal may say that the book is gone. */
  private guarded<Args extends readonly unknown[]>(change: (...args: Args) => Promise<Sent<unknown>>) {
    return async (...args: Args): Promise<Sent<unknown>> => {
      // The outcome is handed on unchanged, so the caller still learns of the refusal.
      const sent = await change(...args)
      if (sent.end === 'refused') this.meetRefusal(sent.failure)
      return sent
    }
  }
}

function markOf(highlight: ReaderHighlight, { map }: OwnChapter): readonly ReaderHighlightMark[] {
  const { highlightId: id, colorKey, hasNote } = highlight
  const place = placeHighlight(map, highlight)
  // An empty list lets `flatMap` drop a highlight whose words have no place in this map.
  return place ? [{ ...place, id, colorKey, hasNote, wholeParagraph: false }] : []
}
