import type { Chapter } from './chapter'
import { richChapters } from './chapters'
import { dataOf, namesIn, once, textOf } from './files'
import { chapterIdOf, idOf } from './ids'
import { type Made, madeEntries } from './made-chapters'
import { readProse, titleIn } from './prose'

export type Access =
  | 'free'
  | 'public_domain'
  /** Free for all for the time being. */
  | 'free_window'
  | 'trial'
  | 'coins_chapter'
  | 'coins_work'
  | 'subscription'
  /** Further chapters open after an advertisement; the reader has seen them all. */
  | 'ads'
  /** May not be shown here any more. */
  | 'withdrawn'

/** What `work.yaml` says. */
export interface WorkFile {
  readonly title: string
  readonly subtitle?: string
  readonly original_title?: string
  /** What it is also called. */
  readonly other_titles?: readonly string[]
  readonly author: string
  readonly published_by?: string
  readonly language: string
  readonly summary: string
  readonly genres: readonly string[]
  readonly tags: {
    readonly form: string
    readonly content: readonly string[]
    readonly domain?: readonly string[]
  }
  readonly status: 'completed' | 'serializing' | 'hiatus'
  readonly access: Access
  readonly free_chapters?: number
  /** Where the trial ends in the middle of the first chapter. */
  readonly free_characters?: number
  readonly price?: number
  /** Whether its author has claimed a work that a reader brought here. */
  readonly attribution?: 'claimed' | 'unclaimed' | 'pending'
  /** Where that reader found it, and what its author said since. */
  readonly source?: {
    readonly note?: string
    readonly platform?: string
    readonly url?: string
    readonly year?: number
    readonly message?: string
  }
  /** Where the text was printed before, and by which right it stands here. */
  readonly edition?: {
    readonly first_publication?: string
    readonly collection_title?: string
    readonly edition_note?: string
    readonly license_note?: string
  }
  readonly translations?: Readonly<Record<string, TranslationState>>
  /** Title and summary in other languages. */
  readonly translated?: Readonly<Record<string, { readonly title: string; readonly summary: string }>>
  readonly endorsement?: { readonly quote: string; readonly name: string; readonly title: string }
  readonly series?: string
  /** The title of each volume, by the number of the chapter that begins it. */
  readonly volumes?: Readonly<Record<string, string>>
  /** What the author says below a chapter, by its number. */
  readonly author_notes?: Readonly<Record<string, string>>
  readonly cover?: unknown
  /** How widely it is known, next to a book like any other. */
  readonly renown?: number
  /** For a work that readers don't see: it is still being written, looked at, was sent back, or taken off. */
  readonly standing?: Standing
  /** Why it was sent back. */
  readonly decision?: string
  /** Chapters that no one has written, for the size of it. */
  readonly made?: Made
}

export type Standing = 'draft' | 'in_review' | 'rejected' | 'archived'

export type TranslationState = 'ready' | 'translating' | 'failed' | 'unavailable'

export interface ChapterEntry {
  readonly id: string
  readonly no: number
  readonly title: string
  /** The text in the work's own language, or a translation of it; none where there is no such translation. */
  readonly read: (locale?: string) => Chapter | null
}

export interface Work extends WorkFile {
  readonly id: string
  /** Of its folder. */
  readonly name: string
  /** Where the cover lies that its author has sent. */
  readonly sentCover?: string
  readonly chapters: () => readonly ChapterEntry[]
  /** The languages in which there is a translated text, if only of some chapters. */
  readonly translatedInto: () => readonly string[]
}

/** The work in a folder of `works/`; none while it is still being written. */
export function readWork(name: string): Work | null {
  if (!namesIn('works', name).includes('work.yaml')) return null
  const file = dataOf<WorkFile>('works', name, 'work.yaml')
  if (!file) return null
  const summary = file.summary.trim()
  const translatedInto = once(() => [
    ...new Set(namesIn('works', name, 'chapters').flatMap((it) => /^\d+\.(.+)\.md$/.exec(it)?.[1] ?? [])),
  ])
  return { ...file, summary, name, id: idOf('work', name), chapters: once(() => entriesOf(name, file)), translatedInto }
}

/** Many works out of one file, for lists that are long: each has other words in its title. */
interface SeriesFile {
  readonly count: number
  readonly names: Readonly<Record<string, readonly string[]>>
  readonly title: string
  readonly work: Omit<WorkFile, 'title'> & { readonly made: Made }
}

export function readSeries(folder: string): readonly Work[] {
  if (!namesIn('works', folder).includes('series.yaml')) return []
  const series = dataOf<SeriesFile>('works', folder, 'series.yaml')
  if (!series) return []
  return Array.from({ length: series.count }, (_, index) => {
    // The second name moves on by one each time the first has been through, so that no two titles are the same.
    const words = Object.entries(series.names).map(([word, names], place) => {
      const turn = place === 0 ? index : index + Math.floor(index / names.length)
      return [word, [names[turn % names.length]!]] as const
    })
    const given = Object.fromEntries(words)
    const fill = (text: string) =>
      text.replace(/\{(\w+)\}/g, (_, word: string) => (word === 'no' ? String(index + 1) : (given[word]?.[0] ?? word)))
    const name = `${folder}-${index + 1}`
    const made = { ...series.work.made, words: given }
    const file: WorkFile = { ...series.work, title: fill(series.title), summary: fill(series.work.summary), made }
    return {
      ...file,
      name,
      id: idOf('work', name),
      chapters: once(() => entriesOf(name, file)),
      translatedInto: () => [],
    }
  })
}

function entriesOf(name: string, file: WorkFile): readonly ChapterEntry[] {
  const written = namesIn('works', name, 'chapters').filter((it) => /^\d+\.md$/.test(it))
  const fromFiles = written.map((it): ChapterEntry => {
    const no = Number.parseInt(it, 10)
    const author_note = file.author_notes?.[no]?.trim()
    const read = (locale = file.language) => {
      const chapter = proseOf(name, it, locale, file.language, no)
      return chapter && { ...chapter, author_note }
    }
    return {
      id: chapterIdOf(name, no),
      no,
      title: titleIn(textOf('works', name, 'chapters', it).split('\n', 1)[0]!),
      read,
    }
  })
  const rich = richChapters
    .filter((chapter) => chapter.work === name)
    .map((chapter): ChapterEntry => {
      const { chapter_no: no, title } = chapter
      const read = (locale = file.language) => {
        if (locale === file.language) return chapter
        const translated = proseOf(name, `${String(no).padStart(2, '0')}.md`, locale, file.language, no)
        return translated && setLike(chapter, translated)
      }
      return { id: chapterIdOf(name, no), no, title, read }
    })
  const made = file.made ? madeEntries(name, file.language, file.made) : []
  return [...rich, ...fromFiles, ...made].sort((a, b) => a.no - b.no)
}

/**
 * A translation of a chapter that is set in its own way takes over how each paragraph looks. Its file is plain text: ` / `
 * divides the lines of a verse, and where the original has a picture it says what is to be seen.
 */
function setLike({ paragraphs: originals, headerPicture }: Chapter, translated: Chapter): Chapter {
  const paragraphs = translated.paragraphs.map((paragraph, index) => {
    const { body, format, marks } = originals[index] ?? paragraph
    const picture = /^!\[.*?\]/.exec(body)?.[0]
    if (picture) return { ...paragraph, format, body: body.replace(picture, `![${paragraph.body}]`) }
    const lines = body.includes('\n') ? paragraph.body.replaceAll(' / ', '\n') : paragraph.body
    const upright = marks.filter(({ words, fields }) => fields.kind === 'tcy' && lines.includes(words!))
    return { ...paragraph, format, body: lines || body, marks: [...paragraph.marks, ...upright] }
  })
  return { ...translated, headerPicture, paragraphs }
}

/** A translation stands beside the original, as `01.en.md`. */
function proseOf(work: string, file: string, locale: string, original: string, chapter_no: number): Chapter | null {
  const wanted = locale === original ? file : file.replace('.md', `.${locale}.md`)
  if (!namesIn('works', work, 'chapters').includes(wanted)) return null
  return { work, chapter_no, locale, ...readProse(textOf('works', work, 'chapters', wanted)) }
}
