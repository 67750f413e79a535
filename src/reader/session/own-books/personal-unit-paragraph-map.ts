import type { ReaderChapterParagraph } from '../../../api/reader/chapter/chapter-paragraph'
import { type ReaderIllustration, readerPictureReference } from '../../../api/reader/chapter/illustration'
import { ReaderFootnote } from '../../../api/reader/chapter/text-marks'
import { sha256Hex } from '../../../core/digest'
import type { ReaderPageAnchor } from '../../engine/values/page-anchor'
import { alignUtf16Offset } from '../reader-place'
import { linesOf, protocolParagraphRanges, protocolStripBounds, type TextRange, trimShown } from './protocol-text'

/** A place as the server stores it: in the paragraph that it counts, not in one that is shown. */
export interface ProtocolAnchor {
  readonly protocolIndex: number
  /** UTF-16 units of that paragraph before it. */
  readonly offset: number
}

/** A text with the hash that the server knows it by: worked out when it is asked for, since a first page can't wait. */
class HashedText {
  private hash: string | null = null

  constructor(readonly text: string) {}

  get contentHash(): string {
    this.hash ??= sha256Hex(this.text)
    return this.hash
  }
}

/** A paragraph as the server counts them. Pictures may stand between its lines. */
export class PersonalProtocolParagraph extends HashedText {
  constructor(
    readonly index: number,
    text: string,
    /** Where it begins in the whole text. */
    readonly start: number,
  ) {
    super(text)
  }

  /** Nothing but a picture: there are no words that could be marked. */
  get isIllustration(): boolean {
    return this.text.includes('![') && pictureIn(this.text) !== null
  }
}

/** Which part of a stored paragraph a shown one is. */
export class PersonalUiParagraphSlice extends HashedText {
  constructor(
    readonly paragraph: ReaderChapterParagraph,
    readonly protocol: PersonalProtocolParagraph,
  ) {
    super(paragraph.body)
  }

  /** Where the shown one begins in the stored one. */
  get protocolOffset(): number {
    return this.paragraph.startOffset - this.protocol.start
  }

  get protocolEnd(): number {
    return this.protocolOffset + this.text.length
  }
}

interface UnitText {
  readonly unitId: string
  readonly text: string
  /** Shown in the place of a text of nothing but blanks. */
  readonly emptyText: string
  /** Their sizes, by digest. */
  readonly images: ReadonlyMap<string, ReaderIllustration>
}

const pictureIn = (line: string) => readerPictureReference(trimShown(line).text)

const unitStart: ReaderPageAnchor = { paragraphIndex: 0, charStart: 0 }

/**
 * The text of a unit twice over: in the paragraphs by which the server stores every mark and place, and in those that are
 * shown, where each picture stands by itself.
 */
export class PersonalUnitParagraphMap {
  private constructor(
    readonly protocolParagraphs: readonly PersonalProtocolParagraph[],
    readonly uiParagraphs: readonly ReaderChapterParagraph[],
    /** One for each shown paragraph; none for an empty text. */
    readonly uiSlices: readonly PersonalUiParagraphSlice[],
  ) {}

  static parse({ unitId, text, emptyText, images }: UnitText): PersonalUnitParagraphMap {
    const paragraphs = protocolParagraphRanges(text).map(
      ({ start, end }, index) => new PersonalProtocolParagraph(index, text.slice(start, end), start),
    )
    if (paragraphs.length === 0) {
      const notice = { ...shownParagraph(emptyText, 0), paragraphId: `${unitId}-empty`, endOffset: 0 }
      return new PersonalUnitParagraphMap([], [notice], [])
    }
    const slices: PersonalUiParagraphSlice[] = []
    for (const protocol of paragraphs) {
      for (const part of partsOf(text, protocol, images)) {
        const paragraphIndex = slices.length
        const paragraph = { ...part, paragraphIndex, paragraphId: `${unitId}-${paragraphIndex}` }
        slices.push(new PersonalUiParagraphSlice(paragraph, protocol))
      }
    }
    const shown = slices.map(({ paragraph }) => paragraph)
    return new PersonalUnitParagraphMap(paragraphs, shown, slices)
  }

  get isEmpty(): boolean {
    return this.protocolParagraphs.length === 0
  }

  hasPicture = (sha256: string): boolean =>
    this.uiParagraphs.some(({ illustration }) => illustration?.sha256 === sha256)

  /** The shown parts of a stored paragraph that are made of words. */
  textSlicesOf = (protocolIndex: number): readonly PersonalUiParagraphSlice[] =>
    this.uiSlices.filter(({ paragraph, protocol }) => protocol.index === protocolIndex && !paragraph.illustration)

  /** Its last words: below them stands what readers say of it. */
  uiSliceForProtocol = (protocolIndex: number): PersonalUiParagraphSlice | null =>
    this.textSlicesOf(protocolIndex).at(-1) ?? null

  /** The slice of a shown paragraph of words. */
  textSliceAt(uiIndex: number): PersonalUiParagraphSlice | null {
    const slice = this.uiSlices[uiIndex]
    return slice && !slice.paragraph.illustration ? slice : null
  }

  /** The shown paragraphs with the number of comments below each; counts are by stored paragraph. */
  uiParagraphsWithCommentCounts(counts: ReadonlyMap<number, number>): readonly ReaderChapterParagraph[] {
    const shown = new Map<number, number>()
    for (const [protocolIndex, count] of counts) {
      const slice = count > 0 ? this.uiSliceForProtocol(protocolIndex) : null
      if (slice) shown.set(slice.paragraph.paragraphIndex, count)
    }
    if (shown.size === 0) return this.uiParagraphs
    return this.uiParagraphs.map((paragraph) => {
      const commentCount = shown.get(paragraph.paragraphIndex)
      return commentCount === undefined ? paragraph : { ...paragraph, commentCount }
    })
  }

  /** Where a stored place is shown; the start of the unit for one that its text doesn't have. */
  resolveProtocolAnchor({ protocolIndex, offset }: ProtocolAnchor): ReaderPageAnchor {
    const paragraph = this.protocolParagraphs[protocolIndex]
    const isThere = paragraph && !paragraph.isIllustration && offset >= 0 && offset <= paragraph.text.length
    return isThere ? this.shownPlaceOf({ protocolIndex, offset }) : unitStart
  }

  /** Where a stored paragraph of another text of the unit has its like. A translation may join some, or have fewer. */
  likeOf(protocolIndex: number): ReaderPageAnchor {
    const isBefore = ({ protocol, paragraph }: PersonalUiParagraphSlice) =>
      protocol.index <= protocolIndex && !paragraph.illustration
    const nearest = this.uiSlices.findLast(isBefore)
    if (!nearest) return unitStart
    const { paragraphIndex } = this.textSlicesOf(nearest.protocol.index)[0]!.paragraph
    return { paragraphIndex, charStart: 0 }
  }

  /** The same for a place that is known to be there. What lies between two parts belongs to the second. */
  shownPlaceOf({ protocolIndex, offset }: ProtocolAnchor): ReaderPageAnchor {
    const slices = this.textSlicesOf(protocolIndex)
    const slice = slices.find(({ protocolEnd }) => offset <= protocolEnd) ?? slices.at(-1)
    if (!slice) return unitStart
    const { paragraphIndex, body } = slice.paragraph
    return { paragraphIndex, charStart: alignUtf16Offset(body, offset - slice.protocolOffset) }
  }

  /** Notes come with the places of stored paragraphs. */
  mapFootnotes = (notes: readonly ReaderFootnote[]): readonly ReaderFootnote[] =>
    this.isEmpty ? notes : notes.map((note) => this.mapFootnote(note))

  private mapFootnote(note: ReaderFootnote): ReaderFootnote {
    const { paragraphIndex: protocolIndex, startOffset: start, endOffset: end } = note
    if (!this.protocolParagraphs[protocolIndex]) return note
    if (start === null || end === null || start < 0 || start >= end) {
      const paragraphIndex = this.uiSliceForProtocol(protocolIndex)?.paragraph.paragraphIndex ?? protocolIndex
      return paragraphIndex === protocolIndex ? note : movedNote(note, paragraphIndex)
    }
    const slice = this.textSlicesOf(protocolIndex).find((it) => it.protocolOffset <= start && end <= it.protocolEnd)
    if (!slice) return movedNote(note, this.shownPlaceOf({ protocolIndex, offset: start }).paragraphIndex)
    const { protocolOffset, paragraph } = slice
    const isSamePlace = paragraph.paragraphIndex === protocolIndex && protocolOffset === 0
    return isSamePlace ? note : movedNote(note, paragraph.paragraphIndex, start - protocolOffset, end - protocolOffset)
  }
}

const movedNote = (
  note: ReaderFootnote,
  paragraphIndex: number,
  startOffset: number | null = null,
  endOffset: number | null = null,
): ReaderFootnote =>
  ReaderFootnote.with(note, {
    paragraphIndex,
    startOffset,
    endOffset,
    inlineStyles: [],
    sourceRole: null,
    placement: null,
    endnoteOrder: null,
  })

/** Words and pictures of one stored paragraph, in their order. */
function partsOf(
  text: string,
  { start, text: own }: PersonalProtocolParagraph,
  images: UnitText['images'],
): readonly ReaderChapterParagraph[] {
  if (!own.includes('![')) return [shownParagraph(own, start)]
  const end = start + own.length
  const lines = linesOf(text, { start, end })
  const parts: ReaderChapterParagraph[] = []
  const addWords = (range: TextRange) => {
    const words = protocolStripBounds(text, range.start, range.end)
    if (words.start < words.end) parts.push(shownParagraph(text.slice(words.start, words.end), words.start))
  }
  let wordsFrom = start
  for (const [position, line] of lines.entries()) {
    const { start: from, end: to } = protocolStripBounds(text, line.start, line.end)
    const picture = pictureIn(text.slice(from, to))
    if (!picture) continue
    addWords({ start: wordsFrom, end: line.start })
    const { width = 0, height = 0 } = images.get(picture.sha256) ?? {}
    parts.push(shownParagraph(text.slice(from, to), from, { ...picture, width, height, url: null }))
    wordsFrom = lines[position + 1]?.start ?? end
  }
  addWords({ start: wordsFrom, end })
  return parts
}

const shownParagraph = (
  body: string,
  startOffset: number,
  illustration: ReaderIllustration | null = null,
): ReaderChapterParagraph => ({
  paragraphId: '',
  paragraphIndex: 0,
  body,
  startOffset,
  endOffset: startOffset + body.length,
  anchorKey: null,
  commentCount: 0,
  contentHash: null,
  role: null,
  format: null,
  inlineStyles: [],
  illustration,
  mediaRuns: [],
})
