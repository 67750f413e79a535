import type { ReaderParagraphCommentBadge } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import type { ReaderFootnote, ReaderInlineAnnotation } from '../../../api/reader/chapter/text-marks'
import { readerParagraphGap } from '../typography/paragraph-space'
import { readerAnnouncesNext } from '../typography/paragraph-style'
import type { ReaderChapterHeading } from '../values/chapter-heading'
import type { ReaderPageAnchor } from '../values/page-anchor'
import { ReaderTextMetrics } from '../values/text-metrics'
import type { ReaderPageParagraph, ReaderTextPage } from '../values/text-page'

/** What places content pauses at each page that is full: the layout may wait there, or be given up. */
export type ReaderPageBreaks = Generator<'page', void>

/** What stands on the page being filled, and the pages that are full. */
export class ReaderPageBuilder {
  private paragraphs: ReaderPageParagraph[] = []
  private cards: ReaderInlineAnnotation[] = []
  private commentBadges: ReaderParagraphCommentBadge[] = []
  private footnotes: ReaderFootnote[] = []
  private previous: { readonly format: ReaderParagraphFormat | null; readonly paragraphIndex: number | null } = nothing
  private lastAnchor: ReaderPageAnchor | null = null
  /** Whether anything but headings stands here. */
  private hasText = false
  /** Headings below text that nothing follows yet, and the height used before them. */
  private headings: { readonly paragraph: ReaderPageParagraph; readonly height: number }[] = []
  private heightBeforeHeadings = 0
  private readonly layoutSpec

  constructor(
    private readonly pages: ReaderTextPage[],
    private readonly chapterId: string,
    private readonly heading: ReaderChapterHeading | null,
    /** At first what the heading takes. */
    private usedHeight: number,
    private readonly metrics: ReaderTextMetrics,
  ) {
    this.layoutSpec = ReaderTextMetrics.layoutSpec(metrics)
  }

  get isFirstPage(): boolean {
    return this.pages.length === 0
  }

  get pageHeight(): number {
    return ReaderTextMetrics.heightForPage(this.metrics, this.pages.length)
  }

  get isEmpty(): boolean {
    return this.usedHeight <= 0
  }

  /** Whether something of the chapter stands here, beside its heading. */
  get hasContent(): boolean {
    return this.paragraphs.length > 0 || this.cards.length > 0
  }

  /** The gap above what comes next; cards have no format. */
  gapBefore(paragraphIndex: number, format: ReaderParagraphFormat | null = null): number {
    return this.isEmpty ? 0 : readerParagraphGap({ format, paragraphIndex }, this.previous)
  }

  /** Free height for what comes next, below its gap. */
  roomFor(paragraphIndex: number, format: ReaderParagraphFormat | null = null): number {
    return this.pageHeight - this.usedHeight - this.gapBefore(paragraphIndex, format)
  }

  /** `height` is what the paragraph takes without the gap above it. */
  add(paragraph: ReaderPageParagraph, height: number, isHeading = readerAnnouncesNext(paragraph.format)) {
    const { paragraphIndex, format } = paragraph
    if (!isHeading) {
      this.hasText = true
      this.headings = []
    } else if (this.hasText) {
      if (this.headings.length === 0) this.heightBeforeHeadings = this.usedHeight
      this.headings.push({ paragraph, height })
    }
    this.usedHeight += this.gapBefore(paragraphIndex, format) + height
    this.paragraphs.push(paragraph)
    this.previous = { format, paragraphIndex }
  }

  /** A card follows the last piece of its own paragraph, or stands for itself where that is on an earlier page. */
  addCard(note: ReaderInlineAnnotation, paragraphIndex: number, height: number) {
    this.headings = []
    this.usedHeight += this.gapBefore(paragraphIndex) + height
    this.previous = { ...this.previous, paragraphIndex }
    const last = this.paragraphs.at(-1)
    if (last?.paragraphIndex !== paragraphIndex) this.cards.push(note)
    else this.paragraphs[this.paragraphs.length - 1] = { ...last, annotations: [...last.annotations, note] }
  }

  addFootnotes(footnotes: readonly ReaderFootnote[]) {
    this.footnotes.push(...footnotes)
  }

  addCommentBadge(badge: ReaderParagraphCommentBadge) {
    this.commentBadges.push(badge)
  }

  /** Closes the page and begins the next one, with the headings that would have stood alone at the page's foot. */
  commit() {
    const headings = this.headings
    if (headings.length === 0) return this.close()
    const isTheirs = ({ paragraphIndex }: { readonly paragraphIndex: number }) =>
      headings.some(({ paragraph }) => paragraph.paragraphIndex === paragraphIndex)
    const [footnotes, badges] = [this.footnotes.filter(isTheirs), this.commentBadges.filter(isTheirs)]
    this.footnotes = this.footnotes.filter((note) => !isTheirs(note))
    this.commentBadges = this.commentBadges.filter((badge) => !isTheirs(badge))
    this.paragraphs = this.paragraphs.slice(0, -headings.length)
    this.usedHeight = this.heightBeforeHeadings
    this.close()
    for (const { paragraph, height } of headings) this.add(paragraph, height, true)
    this.footnotes.push(...footnotes)
    this.commentBadges.push(...badges)
  }

  private close() {
    const last = this.paragraphs.at(-1)
    if (last) this.lastAnchor = { paragraphIndex: last.paragraphIndex, charStart: Math.max(last.start, last.end - 1) }
    this.pages.push({
      index: this.pages.length,
      paragraphs: this.paragraphs,
      fallbackAnchor: last ? null : this.lastAnchor,
      chapterId: this.chapterId,
      heading: this.isFirstPage ? this.heading : null,
      isChapterStart: this.isFirstPage,
      isChapterEnd: false,
      remainingHeight: this.pageHeight - this.usedHeight,
      layoutSpec: this.layoutSpec,
      cards: this.cards,
      commentBadges: this.commentBadges,
      footnotes: this.footnotes,
    })
    this.usedHeight = 0
    this.paragraphs = []
    this.cards = []
    this.commentBadges = []
    this.footnotes = []
    this.hasText = false
    this.headings = []
    this.previous = nothing
  }

  /** After the chapter's last content. */
  finish() {
    if (!this.isEmpty) this.close()
    const last = this.pages.pop()
    if (last) this.pages.push({ ...last, isChapterEnd: true })
  }
}

const nothing = { format: null, paragraphIndex: null }
