import {
  type Json,
  jsonInt,
  jsonList,
  jsonMap,
  jsonObjectOrNull,
  jsonString,
  jsonStringOrNull,
  jsonTrimmedOrNull,
} from '../../../core/json'
import { ReaderIllustration, type ReaderIllustrationLookup, type ReaderMediaRun } from './illustration'
import { ReaderInlineStyleSpan } from './inline-style-span'
import { ReaderParagraphFormat } from './paragraph-format'

export interface ReaderChapterParagraph {
  readonly paragraphId: string
  readonly paragraphIndex: number
  readonly body: string
  /** The paragraph's place in the whole chapter's text. */
  readonly startOffset: number
  readonly endOffset: number
  readonly anchorKey: string | null
  readonly commentCount: number
  /** SHA-256 of the body's UTF-8 bytes, in lowercase hexadecimal. */
  readonly contentHash: string | null
  readonly role: string | null
  readonly format: ReaderParagraphFormat | null
  readonly inlineStyles: readonly ReaderInlineStyleSpan[]
  /** The picture that the whole body stands for. */
  readonly illustration: ReaderIllustration | null
  /** Pictures and text by turns, in blocks that mix them. */
  readonly mediaRuns: readonly ReaderMediaRun[]
}

type Changes = Partial<
  Pick<ReaderChapterParagraph, 'body' | 'startOffset' | 'endOffset' | 'commentCount' | 'contentHash' | 'inlineStyles'>
>

export const ReaderChapterParagraph = {
  fromJson(json: unknown, imageOf: ReaderIllustrationLookup): ReaderChapterParagraph {
    const map = jsonMap(json)
    const body = jsonString(map, 'body')
    const kind = jsonMap(map, 'format').block_kind
    const isMixed = kind === 'media_group' || kind === 'formula'
    return {
      paragraphId: jsonString(map, 'paragraph_id'),
      paragraphIndex: jsonInt(map, 'paragraph_index'),
      body,
      startOffset: jsonInt(map, 'start_offset'),
      endOffset: jsonInt(map, 'end_offset'),
      anchorKey: jsonStringOrNull(map, 'anchor_key'),
      commentCount: jsonInt(map, 'comment_count'),
      contentHash: jsonTrimmedOrNull(map, 'content_hash'),
      role: jsonTrimmedOrNull(map, 'role'),
      format: jsonObjectOrNull(map, 'format', ReaderParagraphFormat.fromJson),
      inlineStyles: ReaderInlineStyleSpan.listFor(map, body),
      illustration: isMixed ? null : ReaderIllustration.illustrationFor(body, imageOf),
      mediaRuns: isMixed ? ReaderIllustration.mediaRuns(body, imageOf) : [],
    }
  },

  /** A chapter's paragraphs in reading order; a chapter without any falls back to the lines of its plain text. */
  listFrom(map: Json, imageOf: ReaderIllustrationLookup): readonly ReaderChapterParagraph[] {
    const paragraphs = jsonList(map, 'paragraphs', (item) => ReaderChapterParagraph.fromJson(item, imageOf))
      .filter(({ body, format }) => body !== '' || ReaderParagraphFormat.isSpecialWidgetBlock(format))
      .sort((a, b) => a.paragraphIndex - b.paragraphIndex)
    if (paragraphs.length > 0) return paragraphs
    return jsonString(map, 'body')
      .split(/\n+/)
      .map((line) => line.trim())
      .filter((line) => line !== '')
      .map((body, index) => ReaderChapterParagraph.fromJson({ paragraph_index: index, body }, imageOf))
  },

  /** The paragraph with another text; what only fitted the old text goes with it. */
  copy(paragraph: ReaderChapterParagraph, changes: Changes): ReaderChapterParagraph {
    const hasNewBody = changes.body !== undefined && changes.body !== paragraph.body
    return {
      ...paragraph,
      ...changes,
      format: hasNewBody ? ReaderParagraphFormat.withoutSourceLayout(paragraph.format) : paragraph.format,
      mediaRuns: hasNewBody ? [] : paragraph.mediaRuns,
    }
  },
}
