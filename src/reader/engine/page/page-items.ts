import type { ReaderParagraphCommentBadge } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderParagraphFormat } from '../../../api/reader/chapter/paragraph-format'
import type { ReaderFootnote, ReaderInlineAnnotation } from '../../../api/reader/chapter/text-marks'
import { ReaderAnnotationOptions } from '../../look/annotation-options'
import { readerParagraphGap } from '../typography/paragraph-space'
import type { ReaderChapterHeading } from '../values/chapter-heading'
import type { ReaderPageParagraph, ReaderTextPage } from '../values/text-page'
import { readerParagraphKey } from './paragraph-key'

export type ReaderPageContent =
  | { readonly kind: 'heading'; readonly heading: ReaderChapterHeading }
  | { readonly kind: 'note'; readonly note: ReaderInlineAnnotation }
  | {
      readonly kind: 'paragraph'
      readonly paragraph: ReaderPageParagraph
      /** Behind the paragraph's last words; only where they stand. */
      readonly commentBadge: ReaderParagraphCommentBadge | null
      readonly footnotes: readonly ReaderFootnote[]
      /** No more of this paragraph follows on the page. */
      readonly isLastPiece: boolean
    }
  | { readonly kind: 'footnotes'; readonly footnotes: readonly ReaderFootnote[] }

export interface ReaderPageItem {
  /** Tells it from the others of its page; by it tests and whoever looks for a place in the text find it. */
  readonly key: string
  /** Room above it. */
  readonly gap: number
  readonly content: ReaderPageContent
}

const noBadge = { commentBadge: null, footnotes: [] } as const

/** What stands on a page from top to bottom, with the gaps that were measured between. */
export function readerPageItems(page: ReaderTextPage): readonly ReaderPageItem[] {
  const { heading, paragraphs, layoutSpec } = page
  const badges = new Map(page.commentBadges.map((badge) => [badge.paragraphIndex, badge]))
  const items: ReaderPageItem[] = []
  let previous: Place = noPlace
  const add = (key: string, content: ReaderPageContent, place: Place = noPlace) => {
    items.push({ key, gap: items.length === 0 ? 0 : readerParagraphGap(place, previous), content })
    previous = place
  }
  const addNotes = (notes: readonly ReaderInlineAnnotation[]) => {
    for (const note of notes) {
      if (!ReaderAnnotationOptions.showsInlineCard(layoutSpec.annotationOptions, note)) continue
      const { format } = previous
      add(
        `reader-note-${note.paragraphIndex}-${note.startOffset}`,
        { kind: 'note', note },
        { paragraphIndex: note.paragraphIndex, format: null },
      )
      // The next paragraph keeps its distance to the text, not to the notes in between.
      previous = { ...previous, format }
    }
  }

  // What a book prints before its first chapter's title stays there.
  const isFront = ({ format }: ReaderPageParagraph) => format?.sourceLayout?.role === 'chapter_front'
  const frontEnd = paragraphs.findIndex((paragraph) => !isFront(paragraph))
  const headingAt = frontEnd < 0 ? paragraphs.length : frontEnd
  const addHeading = () => heading && add('reader-chapter-heading', { kind: 'heading', heading })

  if (headingAt === 0) addHeading()
  addNotes(page.cards)
  for (const [index, paragraph] of paragraphs.entries()) {
    if (index === headingAt && index > 0) addHeading()
    const { paragraphIndex, format, kind } = paragraph
    const isLastPiece = paragraphs[index + 1]?.paragraphIndex !== paragraphIndex
    const footnotes = isLastPiece ? page.footnotes.filter((note) => note.paragraphIndex === paragraphIndex) : []
    const commentBadge = (isLastPiece && badges.get(paragraphIndex)) || null
    const place = { paragraphIndex, format }
    const marks = kind === 'text' ? { commentBadge, footnotes } : noBadge
    add(
      readerParagraphKey(paragraphIndex, paragraph.start),
      { kind: 'paragraph', paragraph, isLastPiece, ...marks },
      place,
    )
    if (kind === 'block' && footnotes.length > 0)
      add(`reader-footnotes-${paragraphIndex}`, { kind: 'footnotes', footnotes }, place)
    addNotes(paragraph.annotations)
  }
  if (headingAt === paragraphs.length && headingAt > 0) addHeading()
  return items
}

interface Place {
  readonly paragraphIndex: number | null
  readonly format: ReaderParagraphFormat | null
}

const noPlace: Place = { paragraphIndex: null, format: null }
