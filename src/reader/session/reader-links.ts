import { computed, type ReadonlySignal, signal } from '@preact/signals'
import type { ReaderLinkPayload } from '../../api/reader/chapter/paragraph-format'
import type { ReaderFootnote } from '../../api/reader/chapter/text-marks'
import { readerFootnoteAnchorChar } from '../engine/page/footnote-badge-size'
import type { ReaderCore } from './reader-core'
import { type ReaderPlace, readerParagraphAt } from './reader-place'
import type { ReaderTurns } from './reader-turns'

const mostReturns = 32

/** Leads along the links and notes of a text, and back to where the reader left off. */
export class ReaderLinks {
  /** Where links were followed, the last one at the end. */
  private readonly left = signal<readonly ReaderPlace[]>([])

  constructor(
    private readonly core: ReaderCore,
    private readonly turns: ReaderTurns,
  ) {
    core.onClear(() => {
      this.left.value = []
    })
  }

  readonly canReturn: ReadonlySignal<boolean> = computed(() => this.left.value.length > 0)

  readonly follow = async (link: ReaderLinkPayload, chapterId: string, paragraphIndex: number): Promise<void> => {
    const { targetChapterId, targetChapterNo, targetParagraphIndex, targetSourceOffset, sourceStartOffset } = link
    const numbered = this.core.directory.chapters.peek().find(({ chapterNo }) => chapterNo === targetChapterNo)
    const hasArrived = await this.turns.openSpot({
      chapterId: targetChapterId ?? numbered?.chapterId ?? '',
      paragraphIndex: targetParagraphIndex ?? 0,
      sourceOffset: targetSourceOffset ?? 0,
    })
    const place = { chapterId, spot: { paragraphIndex, charStart: sourceStartOffset ?? 0 } }
    if (hasArrived) this.left.value = [...this.left.peek(), place].slice(-mostReturns)
  }

  readonly return = async (): Promise<void> => {
    const place = this.left.peek().at(-1)
    if (!place || !(await this.turns.openChapter(place.chapterId, place.spot))) return
    this.left.value = this.left.peek().filter((other) => other !== place)
  }

  /** To the words that a note belongs to. */
  readonly goToNote = (chapterId: string, note: ReaderFootnote): Promise<boolean> =>
    this.turns.openChapter(chapterId, (chapter) => {
      const { paragraphIndex } = note
      const length = readerParagraphAt(chapter, paragraphIndex)?.body.length ?? null
      return { paragraphIndex, charStart: readerFootnoteAnchorChar(note, length) }
    })
}
