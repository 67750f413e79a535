import { VarnelTypographyLocale } from '../../../ui/type/typography-locale'
import { readerEm, readerSourceLineHeight } from '../typography/paragraph-space'
import type { ReaderTextLayoutSpec } from '../values/text-metrics'
import type { ReaderPageParagraph, ReaderTextPage } from '../values/text-page'

/** Some paragraphs that follow each other on a long page, about a screen of them. */
export interface ReaderScrollSection {
  readonly paragraphs: readonly ReaderPageParagraph[]
  /** A guess, with the gap below, for as long as they were never on the screen. */
  readonly height: number
}

const leastHeight = 800
/** What a card between the lines takes, and the gap below a paragraph. */
const cardHeight = 100
const gap = 20

const isFront = ({ format }: ReaderPageParagraph) => format?.sourceLayout?.role === 'chapter_front'

export function readerScrollSections({ paragraphs, layoutSpec }: ReaderTextPage): readonly ReaderScrollSection[] {
  const heightOf = guessHeights(layoutSpec)
  const sections: { paragraphs: ReaderPageParagraph[]; height: number }[] = []
  for (const [index, paragraph] of paragraphs.entries()) {
    const last = sections.at(-1)
    const previous = paragraphs[index - 1]
    // What stands behind a paragraph belongs to its last piece; the chapter's title to what comes before and behind it.
    const mayCut = previous && previous.paragraphIndex !== paragraph.paragraphIndex && !isFront(previous)
    if (last && (last.height < leastHeight || !mayCut)) {
      last.paragraphs.push(paragraph)
      last.height += heightOf(paragraph)
    } else {
      sections.push({ paragraphs: [paragraph], height: heightOf(paragraph) })
    }
  }
  return sections
}

function guessHeights({ style, textScale, width }: ReaderTextLayoutSpec): (paragraph: ReaderPageParagraph) => number {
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
