import type { BookOfFile, ChapterOfFile } from './book-file'
import { UnreadableFile } from './unreadable-file'

const heading =
  /^(?:#{1,2}\s+(.+)|(第[\d零〇一二三四五六七八九十百千两]+[章回节卷].{0,40}|chapter\s+[\divxlc]+\b.{0,60}))$/i

/** About as long as a chapter. */
const lengthOfPart = 6000

/** Plain text and Markdown. Only UTF-8: with any other encoding the text would be guessed at. */
export function readText(file: Buffer): BookOfFile {
  const chapters = divide(decode(file))
  const written = chapters.filter(({ body }) => body !== '')
  if (written.length === 0) throw new UnreadableFile('import_no_chapters')
  const isCut = written.length === 1 && written[0]!.title === ''
  const whole = isCut ? cut(written[0]!.body) : written
  return { title: '', author: '', locale: '', chapters: whole, isCut, pictures: [], cover: null }
}

function decode(file: Buffer): string {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(file).replaceAll('\r\n', '\n')
  } catch {
    throw new UnreadableFile('import_encoding_unsupported')
  }
}

const chapter = (title: string, lines: readonly string[]): ChapterOfFile => ({
  title,
  body: paragraphsIn(lines).join('\n\n'),
  footnotes: [],
  isBoilerplate: false,
})

/** Where no empty lines part the paragraphs, each line is one. */
function paragraphsIn(lines: readonly string[]): readonly string[] {
  const text = lines.join('\n').trim()
  return text
    .split(/\n\s*\n/.test(text) ? /\n\s*\n/ : /\n/)
    .map((paragraph) => paragraph.trim())
    .filter(Boolean)
}

function divide(text: string): readonly ChapterOfFile[] {
  const chapters: ChapterOfFile[] = []
  let title = ''
  let lines: string[] = []
  for (const line of text.split('\n')) {
    const [found, marked, plain] = heading.exec(line.trim()) ?? []
    if (found === undefined) {
      lines.push(line)
      continue
    }
    chapters.push(chapter(title, lines))
    title = (marked ?? plain ?? '').trim()
    lines = []
  }
  return [...chapters, chapter(title, lines)]
}

function cut(body: string): readonly ChapterOfFile[] {
  const parts: string[][] = [[]]
  let length = 0
  for (const paragraph of body.split('\n\n')) {
    if (length + paragraph.length > lengthOfPart && length > 0) {
      parts.push([])
      length = 0
    }
    parts.at(-1)!.push(paragraph)
    length += paragraph.length
  }
  return parts.map((paragraphs) => ({ ...chapter('', []), body: paragraphs.join('\n\n') }))
}
