import { type Json, jsonList, jsonString } from '../../../core/json'
import {
  type Field,
  int,
  type ModelOf,
  model,
  objectOrNull,
  text,
  textOrNull,
  trimmedOrNull,
} from '../../../core/model'
import { type ReaderIllustration, ReaderIllustrations, type ReaderMediaRun } from './illustration'
import { inlineStylesOfBody } from './inline-style-span'
import { ReaderParagraphFormat } from './paragraph-format'

const Paragraph = model({
  paragraphId: text('paragraph_id'),
  paragraphIndex: int('paragraph_index'),
  body: text('body'),
  /** The paragraph's place in the whole chapter's text. */
  startOffset: int('start_offset'),
  endOffset: int('end_offset'),
  anchorKey: textOrNull('anchor_key'),
  commentCount: int('comment_count'),
  /** SHA-256 of the body's UTF-8 bytes, in lowercase hexadecimal. */
  contentHash: trimmedOrNull('content_hash'),
  role: trimmedOrNull('role'),
  format: objectOrNull('format', ReaderParagraphFormat),
  inlineStyles: inlineStylesOfBody,
})

export interface ReaderChapterParagraph extends ModelOf<typeof Paragraph> {
  /** The picture that the whole body stands for. */
  readonly illustration: ReaderIllustration | null
  /** Pictures and text by turns, in blocks that mix them. */
  readonly mediaRuns: readonly ReaderMediaRun[]
}

/** The marker behind a paragraph that readers have commented on. */
export type ReaderParagraphCommentBadge = Pick<
  ReaderChapterParagraph,
  'paragraphId' | 'paragraphIndex' | 'commentCount'
>

/** A chapter's paragraphs in reading order; a chapter without any falls back to the lines of its plain text. */
export const readerParagraphs: Field<readonly ReaderChapterParagraph[]> = (chapter) => {
  const illustrations = new ReaderIllustrations(chapter)
  const read = (map: Json): ReaderChapterParagraph => {
    const paragraph = Paragraph(map)
    const { body, format } = paragraph
    return format?.blockKind === 'media_group' || format?.blockKind === 'formula'
      ? { ...paragraph, illustration: null, mediaRuns: illustrations.runsIn(body) }
      : { ...paragraph, illustration: illustrations.insteadOf(body), mediaRuns: [] }
  }
  const paragraphs = jsonList(chapter, 'paragraphs', read)
    .filter(({ body, format }) => body !== '' || format?.isSpecialWidgetBlock)
    .sort((a, b) => a.paragraphIndex - b.paragraphIndex)
  if (paragraphs.length > 0) return paragraphs
  return jsonString(chapter, 'body')
    .split(/\n+/)
    .map((line) => line.trim())
    .filter((line) => line !== '')
    .map((body, paragraph_index) => read({ paragraph_index, body }))
}

/** The paragraph with another text; what only fitted the old text goes with it. */
export function rewrittenParagraph(
  paragraph: ReaderChapterParagraph,
  changes: Partial<ReaderChapterParagraph> & { readonly body: string },
): ReaderChapterParagraph {
  if (changes.body === paragraph.body) return { ...paragraph, ...changes }
  const { format } = paragraph
  const isLost = !format || format.isSourceOnly
  return {
    ...paragraph,
    ...changes,
    format: isLost ? null : ReaderParagraphFormat.with(format, { sourceLayout: null }),
    mediaRuns: [],
  }
}
