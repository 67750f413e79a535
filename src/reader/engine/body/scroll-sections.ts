import { VarnelTypographyLocale } from '../../../ui/type/typography-locale'
import { readerEm, readerSourceLineHeight } from '../typography/paragraph-space'
import type { ReaderPageAnchor } from '../values/page-anchor'
import type { ReaderTextLayoutSpec } from '../values/text-metrics'
import type { ReaderPageParagraph, ReaderTextPage } from '../values/text-page'
import type { ReaderScrollPlace } from './scroll-place'

/** A place in a chapter to be shown. */
export type ReaderScrollGoal = ReaderScrollPlace | 'end'

/** Some sections that follow each other: [from, to). */
export interface SectionRange {
  readonly from: number
  readonly to: number
}

const leastHeight = 500
/** What a card between the lines takes, and the gap below a paragraph. */
const cardHeight = 100
const gap = 20

/** A long page in sections of about half a screen, and how high each is: a guess for as long as it was never on the screen. */
export class ReaderScrollSections {
  private readonly sections: { readonly paragraphs: ReaderPageParagraph[]; height: number }[] = []

  constructor(readonly page: ReaderTextPage) {
    const guess = heightGuess(page.layoutSpec)
    for (const [index, paragraph] of page.paragraphs.entries()) {
      const last = this.sections.at(-1)
      if (last && (last.height < leastHeight || belongsTogether(page.paragraphs[index - 1]!, paragraph))) {
        last.paragraphs.push(paragraph)
        last.height += guess(paragraph)
      } else {
        this.sections.push({ paragraphs: [paragraph], height: guess(paragraph) })
      }
    }
  }

  get count(): number {
    return this.sections.length
  }

  /** From the top of one section to that of another, or to the chapter's end. */
  heightOf(from: number, to: number = this.count): number {
    return this.sections.slice(from, to).reduce((sum, { height }) => sum + height, 0)
  }

  setHeight(section: number, height: number) {
    this.sections[section]!.height = height
  }

  /** The section at so many pixels from the chapter's top. */
  at(offset: number): number {
    let section = 0
    while (section < this.count - 1 && this.heightOf(0, section + 1) < offset) section++
    return section
  }

  /** The section of a place; -1 when it isn't in the chapter. */
  of(goal: ReaderScrollGoal): number {
    if (goal === 'end') return Math.max(0, this.count - 1)
    const piece = readerPieceAt(this.page.paragraphs, goal)
    return piece ? this.sections.findIndex(({ paragraphs }) => paragraphs.includes(piece)) : -1
  }

  firstParagraphOf(section: number): ReaderPageParagraph {
    return this.sections[section]!.paragraphs[0]!
  }

  /** Some sections as a page of their own. */
  part({ from, to }: SectionRange): ReaderTextPage {
    const paragraphs = this.sections.slice(from, to).flatMap((section) => section.paragraphs)
    return { ...this.page, paragraphs, heading: from === 0 ? this.page.heading : null }
  }
}

/** The piece of a paragraph that holds a place of it, or comes nearest. */
export function readerPieceAt(
  paragraphs: readonly ReaderPageParagraph[],
  { paragraphIndex, charStart }: ReaderPageAnchor,
): ReaderPageParagraph | null {
  const pieces = paragraphs.filter((paragraph) => paragraph.paragraphIndex === paragraphIndex)
  return pieces.findLast(({ start }) => start <= charStart) ?? pieces[0] ?? null
}

/** What stands behind a paragraph belongs to its last piece; a chapter's title to what is printed before and behind it. */
const belongsTogether = (previous: ReaderPageParagraph, next: ReaderPageParagraph) =>
  previous.paragraphIndex === next.paragraphIndex || previous.format?.sourceLayout?.role === 'chapter_front'

function heightGuess({ style, textScale, width }: ReaderTextLayoutSpec): (paragraph: ReaderPageParagraph) => number {
  const isCjk = style.locale !== undefined && VarnelTypographyLocale.resolveTag(style.locale).lineHeightClass === 'cjk'
  const letter = readerEm(style, textScale) * (isCjk ? 1 : 0.45)
  const line = readerSourceLineHeight(style, textScale)
  return (paragraph) => {
    const cards = paragraph.annotations.length * cardHeight
    if (paragraph.kind === 'illustration') return paragraph.illustrationHeight + cards + gap
    const { length } = paragraph.kind === 'text' ? paragraph.text : paragraph.blockText
    return Math.max(1, Math.ceil((length * letter) / width)) * line + cards + gap
  }
}
