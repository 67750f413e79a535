import type { ReaderChapterParagraph } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import type { ReaderInlineAnnotation } from '../../../api/reader/chapter/text-marks'
import type { LaidOutBatch, TextLayout } from '../layout/text-layout'
import { type ReaderTextLayoutSpec, ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderChapterIndex } from './chapter-index'
import { measureReaderNoteHeights } from './note-card-height'
import { isReaderIndependentBlock, readerSourceBlockFormat } from './paragraph-kind'
import { type ReaderBrokenText, readerDisplayedText, readerUnaligned, setReaderText } from './text-setting'

/** A note that stands as a card, and the height it takes. */
export interface ReaderMeasuredCard {
  readonly note: ReaderInlineAnnotation
  readonly height: number
}

export interface ReaderMeasuredParagraph {
  readonly paragraph: ReaderChapterParagraph
  /** The format that the paragraph is set by. */
  readonly format: ReaderParagraphFormat | null
  readonly cards: readonly ReaderMeasuredCard[]
  /** Its lines; none for pictures, blocks and empty texts. */
  readonly text: ReaderBrokenText | null
}

/** Characters of a batch: about a page, when the first ones are wanted soon. Larger batches cost less in all. */
const smallestBatch = 500
const largestBatch = 20_000
/** Where time is counted: letters that are used for the first time take the browser long. */
const smallestMeasuredBatch = 100

/** Set by whoever drives the layout. */
export interface ReaderLayoutPace {
  /** The whole chapter is wanted at once. */
  isHurried: boolean
  /** Else how long the browser may be kept at one batch, in milliseconds. */
  batchTime: number
}

/** Lays a chapter's paragraphs out as they are asked for, several at once. */
export class ReaderMeasuredParagraphs {
  private first = 0
  private measured: readonly ReaderMeasuredParagraph[] = []
  private batch: LaidOutBatch | undefined
  // Grows with each batch, from the second on: a first page of narrow letters takes two of the smallest.
  private batchSize = smallestBatch / 2
  private millisecondsPerCharacter = 0.05
  private readonly spec: ReaderTextLayoutSpec

  constructor(
    private readonly paragraphs: readonly ReaderChapterParagraph[],
    private readonly index: ReaderChapterIndex,
    private readonly metrics: ReaderTextMetrics,
    private readonly layout: TextLayout,
    private readonly pace: ReaderLayoutPace,
  ) {
    this.spec = ReaderTextMetrics.layoutSpec(metrics)
  }

  /** Positions are asked for in ascending order; earlier ones may be gone. */
  at(position: number): ReaderMeasuredParagraph {
    if (position >= this.first + this.measured.length) this.layOutFrom(position)
    return this.measured[position - this.first]!
  }

  /** One that happens to be measured at the moment. */
  find(paragraph: ReaderChapterParagraph): ReaderMeasuredParagraph | undefined {
    return this.measured.find((known) => known.paragraph === paragraph)
  }

  release() {
    this.batch?.release()
    this.batch = undefined
    this.measured = []
  }

  private layOutFrom(first: number) {
    this.release()
    const start = performance.now()
    const taken = this.take(first)
    const cards = this.measureCards(taken)
    const settings = taken.map((paragraph) => this.settingOf(paragraph))
    this.batch = this.layout.layOut(settings.flatMap(({ text }) => (text ? [readerUnaligned(text.setting)] : [])))
    let next = 0
    this.measured = settings.map(({ text, format }, index) => ({
      paragraph: taken[index]!,
      format,
      cards: cards[index]!,
      text: text && { ...text, laidOut: this.batch!.texts[next++]! },
    }))
    this.first = first
    // The first question makes the browser lay all of them out.
    void this.batch.texts[0]?.height
    const characters = taken.reduce((sum, { body }) => sum + body.length, 0)
    this.millisecondsPerCharacter = (performance.now() - start) / Math.max(characters, 1)
    this.batchSize = Math.min(2 * this.batchSize, largestBatch)
  }

  private take(first: number): readonly ReaderChapterParagraph[] {
    const affordable = this.pace.batchTime / this.millisecondsPerCharacter
    const smallest = affordable === Number.POSITIVE_INFINITY ? smallestBatch : smallestMeasuredBatch
    const size = this.pace.isHurried ? largestBatch : Math.max(smallest, Math.min(this.batchSize, affordable))
    let end = first
    for (let characters = 0; end < this.paragraphs.length && (end === first || characters < size); end++) {
      characters += this.paragraphs[end]!.body.length
    }
    return this.paragraphs.slice(first, end)
  }

  private settingOf(paragraph: ReaderChapterParagraph): {
    readonly format: ReaderParagraphFormat | null
    readonly text: Omit<ReaderBrokenText, 'laidOut'> | null
  } {
    const format = readerSourceBlockFormat(paragraph)
    const { illustration, body } = paragraph
    const isText = illustration === null && body !== '' && !isReaderIndependentBlock(format, body)
    if (!isText) return { format, text: null }
    const text = readerDisplayedText(paragraph, format, this.index, this.metrics)
    return { format, text: { ...text, setting: setReaderText(text, this.spec, this.layout) } }
  }

  private measureCards(paragraphs: readonly ReaderChapterParagraph[]): readonly (readonly ReaderMeasuredCard[])[] {
    const notes = paragraphs.map(({ paragraphIndex }) => this.index.cards.get(paragraphIndex) ?? [])
    const { textDirection, textScale, width } = this.metrics
    const heights = measureReaderNoteHeights(notes.flat(), textDirection, textScale, width, this.layout)
    let next = 0
    return notes.map((list) => list.map((note) => ({ note, height: heights[next++]! })))
  }
}
