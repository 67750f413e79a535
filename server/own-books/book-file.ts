import { readEpub } from './read-epub'
import { readText } from './read-text'

export interface Picture {
  readonly sha256: string
  readonly bytes: Buffer
  readonly width: number
  readonly height: number
}

/** A note, and where in the text its call mark stands. */
export interface Footnote {
  readonly paragraph_index: number
  readonly marker: string
  readonly start_offset: number
  readonly end_offset: number
  readonly body: string
}

export interface ChapterOfFile {
  readonly title: string
  /** Paragraphs with empty lines between them. A picture is a paragraph like `![…](varnel-epub:…)`. */
  readonly body: string
  readonly footnotes: readonly Footnote[]
  /** A title page, a table of contents and the like. */
  readonly isBoilerplate: boolean
}

/** What was found in a file that a reader has sent. */
export interface BookOfFile {
  readonly title: string
  readonly author: string
  /** Empty when the file doesn't say it. */
  readonly locale: string
  readonly chapters: readonly ChapterOfFile[]
  /** It has no chapters of its own, and was cut by length. */
  readonly isCut: boolean
  readonly pictures: readonly Picture[]
  readonly cover: Picture | null
}

const readers: Readonly<Record<string, (file: Buffer) => BookOfFile>> = { txt: readText, md: readText, epub: readEpub }

export const readableFormats = Object.keys(readers)

export const readBookFile = (format: string, file: Buffer): BookOfFile => readers[format]!(file)
