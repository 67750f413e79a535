/*
 * Holds the highlights of a chapter in memory and plays the part of the server for the highlight
 * sheet. One signal has the records; the marks for the page are computed from it, and the sheet's
 * host methods look records up or replace them there. Changes apply to whole groups, because a
 * selection over several paragraphs makes one record for each of them.
 */
import { computed, signal } from '@preact/signals'
import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import { ReaderHighlight } from '../../api/reader/highlight'
import type { Sent } from '../../net/sent'
import { findReaderHighlight } from '../../reader/engine/highlights/find-highlight'
import type { ReaderHighlightSheetHost } from '../../reader/engine/highlights/highlight-sheet-host'
import type { ReaderTextSelection } from '../../reader/engine/selection/text-selection'
import type { ReaderHighlightMark } from '../../reader/engine/values/highlight-mark'
import { VarnelToast } from '../../ui/toast/varnel-toast'

const onTheWay = () => new Promise((arrive) => setTimeout(arrive, 1200))

/**
 * The answer to a request that succeeded, 1.2 seconds late.
 */
async function arrived(): Promise<Sent<null>> {
  await onTheWay()
  return { end: 'done', answer: null }
}

interface Span {
  readonly paragraphIndex: number
  readonly start: number
  /** None: all of the paragraph. */
  readonly end: number | undefined
}

/** Highlights of one chapter, kept here, with a server that takes its time. */
export class SampleHighlights {
  /**
   * Replaced as a whole with each change and not edited in place: a signal tells its readers only
   * when it gets a different value.
   */
  private readonly records
  /**
   * Remembered by id from the marks given at the start, because the records themselves don't carry
   * this flag.
   */
  private readonly wholeParagraphs: ReadonlySet<string>

  /** With highlights that were made before. */
  constructor(
    private readonly chapter: ReaderChapterResponse,
    known: readonly ReaderHighlightMark[],
  ) {
    this.wholeParagraphs = new Set(known.filter(({ wholeParagraph }) => wholeParagraph).map(({ id }) => id))
    // An end of 0 stands for the whole paragraph and becomes undefined, so that the slice in the
    // record method takes the text to its end. The mark's id serves as group id too, which makes
    // each known highlight a group of its own.
    this.records = signal(
      known.map(({ id, paragraphIndex, start, end, colorKey, hasNote }) =>
        this.record({ paragraphIndex, start, end: end || undefined }, id, id, {
          color_key: colorKey,
          note_body: hasNote ? 'A note.' : '',
        }),
      ),
    )
  }

  /**
   * Evaluated when first read, so it may be set up here although the constructor body fills the
   * records later.
   */
  readonly marks = computed(() =>
    this.records.value.map(
      (record): ReaderHighlightMark => ({
        id: record.highlightId,
        paragraphIndex: record.paragraphIndex,
        start: record.selectionStartOffset,
        end: record.selectionEndOffset,
        colorKey: record.colorKey,
        hasNote: record.hasNote,
        wholeParagraph: this.wholeParagraphs.has(record.highlightId),
      }),
    ),
  )

  /** Returns the id of the first new highlight, which the server doesn't know yet. */
  create({ spans }: ReaderTextSelection): string {
    // Shared by the records of all spans, so that a later change or deletion reaches them
    // together. The selection needs at least one span, since the first record's id is returned.
    const groupId = crypto.randomUUID()
    const added = spans.map((span) => {
      const clientId = crypto.randomUUID()
      return this.record(span, `local:${clientId}`, groupId, { client_id: clientId, color_key: 'yellow' })
    })
    this.records.value = [...this.records.value, ...added]
    // After the delay "local:x" becomes "saved-x" throughout the group. The change starts from the
    // records as they are by then, so a colour picked meanwhile is kept, and a group deleted
    // meanwhile stays away.
    void onTheWay().then(() => {
      this.change(added[0]!, (record) =>
        ReaderHighlight.with(record, { highlightId: record.highlightId.replace('local:', 'saved-') }),
      )
    })
    return added[0]!.highlightId
  }

  /**
   * One draft for the whole chapter: each highlight gets the same signal.
   */
  private readonly draft = signal('')

  readonly host: ReaderHighlightSheetHost = {
    highlightById: (id) => findReaderHighlight(this.records.value, id),
    groupText: (highlight) =>
      this.groupOf(highlight)
        .map(({ selectedText }) => selectedText)
        .join('\n'),
    // The first record of the group that has a note speaks for the group; without one the text is
    // empty.
    groupNote: (highlight) => this.groupOf(highlight).find(({ hasNote }) => hasNote)?.noteBody ?? '',
    noteDraft: () => this.draft,
    // The new colour shows at once, before the answer arrives.
    updateColor: async (highlight, colorKey) => {
      this.change(highlight, (record) => ReaderHighlight.with(record, { colorKey }))
      return arrived()
    },
    // Unlike the colour, the note is stored after the answer, so the wait can be seen.
    updateNote: async (highlight, noteBody) => {
      const sent = await arrived()
      this.change(highlight, (record) => ReaderHighlight.with(record, { noteBody }))
      return sent
    },
    delete: (highlight) => {
      this.records.value = this.records.value.filter(({ groupId }) => groupId !== highlight.groupId)
      return arrived()
    },
    share: async (_, text) => VarnelToast.show(text),
  }

  /**
   * The paragraph must exist in the chapter. An undefined end takes the text to the end of the
   * paragraph but is stored as 0, the same form the marks use. The extra fields are spread last
   * and would win over those above them.
   */
  private record({ paragraphIndex, start, end }: Span, id: string, groupId: string, more: object): ReaderHighlight {
    const paragraph = this.chapter.paragraphs.find((candidate) => candidate.paragraphIndex === paragraphIndex)!
    return ReaderHighlight({
      highlight_id: id,
      group_id: groupId,
      chapter_id: this.chapter.chapterId,
      paragraph_index: paragraphIndex,
      selection_start_offset: start,
      selection_end_offset: end ?? 0,
      selected_text: paragraph.body.slice(start, end),
      ...more,
    })
  }

  private groupOf({ groupId }: ReaderHighlight) {
    return this.records.value.filter((record) => record.groupId === groupId)
  }

  /**
   * Finds records by group id and not by identity, so a record read before an earlier change still
   * reaches its group.
   */
  private change({ groupId }: ReaderHighlight, change: (record: ReaderHighlight) => ReaderHighlight) {
    this.records.value = this.records.value.map((record) => (record.groupId === groupId ? change(record) : record))
  }
}
