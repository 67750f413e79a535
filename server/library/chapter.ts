import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { candidateIdOf, chapterIdOf, idOf } from './ids'
import type { Mark, Paragraph } from './paragraph'
import { pictureAddress, pictures } from './pictures'

/** A chapter as its author writes it. */
export interface Chapter {
  /** Only where it doesn't follow from work and number: an author may move their chapters. */
  readonly id?: string
  /** The name of the work's folder. */
  readonly work: string
  readonly chapter_no: number
  readonly title: string
  readonly locale: string
  /** Name of a picture above the heading. */
  readonly headerPicture?: string
  /** What its author has sent to be shown with it. */
  readonly sentPictures?: readonly SentPicture[]
  /** What the author says below it. */
  readonly author_note?: string
  readonly paragraphs: readonly Paragraph[]
}

export interface SentPicture {
  readonly path: string
  /** By this digest the text names it; null for the one above the heading. */
  readonly sha256: string | null
  readonly width: number
  readonly height: number
}

/** What else the server tells of a chapter: who may read it, and which text it is. */
export type Terms = Readonly<Record<string, unknown>>

/** The chapter as the server sends it. Pictures are named by public addresses at the given origin. */
export function chapterAnswer(
  { id, headerPicture, sentPictures = [], paragraphs, work, ...chapter }: Chapter,
  origin: string,
  terms: Terms = {},
) {
  const chapter_id = id ?? chapterIdOf(work, chapter.chapter_no)
  const sentHeader = sentPictures.find(({ sha256 }) => sha256 === null)
  let offset = 0
  let footnotes = 0
  const marks = paragraphs.flatMap((paragraph, paragraph_index) =>
    paragraph.marks.map(({ list, words, at, fields }) => ({
      list,
      paragraph_index,
      fields: { ...(list === 'footnotes' ? { footnote_no: ++footnotes } : {}), ...fields },
      range: words === null ? {} : rangeOf(words, paragraph.body, at),
    })),
  )
  const listed = (wanted: string) =>
    marks
      .filter(({ list }) => list === wanted)
      .map(({ paragraph_index, range, fields }) => ({ paragraph_index, ...range, ...fields }))

  return {
    chapter_id,
    work_id: idOf('work', work),
    ...chapter,
    author_note: chapter.author_note ?? '',
    mode: 'source',
    projection_status: 'ready',
    access_status: 'public_free',
    entitlement: { access_status: 'public_free' },
    trial: { in_trial: false, trial_chapter_limit: 0, current_chapter_no: chapter.chapter_no, total_chapters: 1 },
    projection: {
      projection_id: idOf('projection', `${chapter_id}-${chapter.locale}`),
      translation_candidate_id: terms.mode === 'translation' ? candidateIdOf(chapter_id, chapter.locale) : null,
      source_version: 1,
    },
    capabilities: { ai_explain: true },
    header_image: sentHeader
      ? { url: origin + sentHeader.path }
      : headerPicture === undefined
        ? null
        : { url: pictureAddress(origin, headerPicture) },
    illustrations: [
      ...[...pictures.values()]
        .filter(({ sha256 }) => paragraphs.some(({ body }) => body.includes(sha256)))
        .map(({ name, sha256, width, height }) => ({ sha256, width, height, url: pictureAddress(origin, name) })),
      ...sentPictures
        .filter(({ sha256 }) => sha256 !== null)
        .map(({ path, ...picture }) => ({ ...picture, url: origin + path })),
    ],
    paragraphs: paragraphs.map(({ body, format, comment_count }, paragraph_index) => {
      const start_offset = offset
      offset += body.length + 1
      return {
        paragraph_id: paragraphIdOf(chapter_id, paragraph_index),
        paragraph_index,
        body,
        start_offset,
        end_offset: start_offset + body.length,
        anchor_key: `p${paragraph_index}`,
        comment_count,
        content_hash: contentHash(body),
        format,
        inline_styles: marks
          .filter((mark) => mark.list === 'inline_styles' && mark.paragraph_index === paragraph_index)
          .map(({ range, fields }) => ({ ...range, ...fields })),
      }
    }),
    inline_annotations: listed('inline_annotations'),
    term_marks: listed('term_marks'),
    footnotes: listed('footnotes'),
    ...terms,
  }
}

export const contentHash = (body: string): string => bytesToHex(sha256(utf8ToBytes(body)))

export const paragraphIdOf = (chapterId: string, index: number): string => idOf('paragraph', `${chapterId}-${index}`)

/** The beginning of a chapter, up to a place in one of its paragraphs. */
export function cutChapter(chapter: Chapter, paragraphIndex: number, offset: number): Chapter {
  const paragraphs = chapter.paragraphs.slice(0, paragraphIndex + 1).map((paragraph, index): Paragraph => {
    if (index < paragraphIndex) return paragraph
    const body = paragraph.body.slice(0, offset)
    const isLeft = ({ words, at }: Mark) => words === null || body.slice(at ?? 0).includes(words)
    return { ...paragraph, body, marks: paragraph.marks.filter(isLeft) }
  })
  return { ...chapter, paragraphs }
}

function rangeOf(words: string, body: string, at?: number) {
  const start_offset = at ?? body.indexOf(words)
  if (start_offset < 0) throw new Error(`"${words}" is not in "${body}"`)
  return { start_offset, end_offset: start_offset + words.length }
}
