import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import type { Paragraph } from './paragraph'
import { pictureAddress, pictures } from './pictures'

/** A chapter as its author writes it. */
export interface Chapter {
  readonly chapter_id: string
  readonly work_id: string
  readonly chapter_no: number
  readonly title: string
  readonly locale: string
  /** Name of a picture above the heading. */
  readonly headerPicture?: string
  readonly paragraphs: readonly Paragraph[]
}

/** The chapter as the server sends it. Pictures are named by public addresses at the given origin. */
export function chapterAnswer({ headerPicture, paragraphs, ...chapter }: Chapter, origin: string) {
  let offset = 0
  let footnotes = 0
  const marks = paragraphs.flatMap((paragraph, paragraph_index) =>
    paragraph.marks.map(({ list, words, fields }) => ({
      list,
      paragraph_index,
      fields: { ...(list === 'footnotes' ? { footnote_no: ++footnotes } : {}), ...fields },
      range: words === null ? {} : rangeOf(words, paragraph.body),
    })),
  )
  const listed = (wanted: string) =>
    marks
      .filter(({ list }) => list === wanted)
      .map(({ paragraph_index, range, fields }) => ({ paragraph_index, ...range, ...fields }))

  return {
    ...chapter,
    author_note: '',
    mode: 'source',
    projection_status: 'ready',
    access_status: 'public_free',
    entitlement: { access_status: 'public_free' },
    trial: { in_trial: false, trial_chapter_limit: 0, current_chapter_no: chapter.chapter_no, total_chapters: 1 },
    projection: { projection_id: `${chapter.chapter_id}-${chapter.locale}`, source_version: 1 },
    capabilities: { ai_explain: true },
    header_image: headerPicture === undefined ? null : { url: pictureAddress(origin, headerPicture) },
    illustrations: [...pictures.values()]
      .filter(({ sha256 }) => paragraphs.some(({ body }) => body.includes(sha256)))
      .map(({ name, sha256, width, height }) => ({ sha256, width, height, url: pictureAddress(origin, name) })),
    paragraphs: paragraphs.map(({ body, format, comment_count }, paragraph_index) => {
      const start_offset = offset
      offset += body.length + 1
      return {
        paragraph_id: `${chapter.chapter_id}-p${paragraph_index}`,
        paragraph_index,
        body,
        start_offset,
        end_offset: start_offset + body.length,
        anchor_key: `p${paragraph_index}`,
        comment_count,
        content_hash: bytesToHex(sha256(utf8ToBytes(body))),
        format,
        inline_styles: marks
          .filter((mark) => mark.list === 'inline_styles' && mark.paragraph_index === paragraph_index)
          .map(({ range, fields }) => ({ ...range, ...fields })),
      }
    }),
    inline_annotations: listed('inline_annotations'),
    term_marks: listed('term_marks'),
    footnotes: listed('footnotes'),
  }
}

function rangeOf(words: string, body: string) {
  const start_offset = body.indexOf(words)
  if (start_offset < 0) throw new Error(`"${words}" is not in "${body}"`)
  return { start_offset, end_offset: start_offset + words.length }
}
