type MarkList = 'inline_styles' | 'inline_annotations' | 'term_marks' | 'footnotes'

/** Something that stands on words of a paragraph. It quotes them, so that a text can change without counting letters. */
export interface Mark {
  readonly list: MarkList
  /** None for what belongs to the paragraph as a whole. */
  readonly words: string | null
  /** Where they begin; their first place in the text unless said otherwise. */
  readonly at?: number
  readonly fields: Readonly<Record<string, unknown>>
}

export interface Paragraph {
  readonly body: string
  readonly format?: Readonly<Record<string, unknown>>
  readonly comment_count: number
  readonly marks: readonly Mark[]
}

export const text = (body: string, ...marks: readonly Mark[]): Paragraph => ({ body, marks, comment_count: 0 })

/** A paragraph that the source edition sets in its own way. */
export const block = (
  block_kind: string,
  body: string,
  format: Readonly<Record<string, unknown>> = {},
  ...marks: readonly Mark[]
): Paragraph => ({ ...text(body, ...marks), format: { block_kind, ...format } })

export const commented = (comment_count: number, paragraph: Paragraph): Paragraph => ({ ...paragraph, comment_count })

/** A paragraph in a language that the reader may hyphenate. */
export const inLanguage = (value: string, paragraph: Paragraph): Paragraph => ({
  ...paragraph,
  marks: [style('language', paragraph.body, value), ...paragraph.marks],
})

export const style = (kind: string, words: string, value?: string): Mark => ({
  list: 'inline_styles',
  words,
  fields: { kind, value },
})

/** Characters with their reading above them. */
export const ruby = (words: string, ruby_text: string, kind = 'ruby'): Mark => ({
  list: 'inline_styles',
  words,
  fields: { kind, ruby_text },
})

/** A note on the world behind the words, or on whom they mention. */
export const annotation = (words: string, summary: string, source_text?: string): Mark => ({
  list: 'inline_annotations',
  words,
  fields: { surface_text: words, label: words, node_key: `note:${words}`, summary, source_text },
})

/** A word of the work's glossary. */
export const term = (words: string, notes: readonly string[], target_text?: string): Mark => ({
  list: 'term_marks',
  words,
  fields: { node_id: `term:${words}`, surface_text: words, label: words, notes, target_text },
})

interface FootnoteFields {
  /** The call mark in the text; without it the note stands behind its paragraph. */
  readonly at?: string
  readonly marker?: string
  readonly placement?: 'endnote'
  readonly endnote_order?: number
}

export const footnote = (body: string, { at, ...fields }: FootnoteFields = {}): Mark => ({
  list: 'footnotes',
  words: at ?? null,
  fields: { body, marker: at, ...fields },
})
