import type { Chapter } from './chapter'
import { dataOf, once } from './files'
import { chancesOf, chapterIdOf, pick } from './ids'
import { text } from './paragraph'
import type { ChapterEntry } from './work'

/** How many chapters to put together, from which file of `made/`, and of how many paragraphs if not as the file has it. */
export interface Made {
  readonly from: string
  readonly chapters: number
  readonly paragraphs?: number
  /** Words that take the place of those in the file. */
  readonly words?: Pattern['words']
}

/** `{word}` in a sentence stands for one of the words under that name, `{no}` for the number of the chapter or paragraph. */
interface Pattern {
  readonly title: string
  /** One list a paragraph: it says one of the things in it. */
  readonly paragraphs: readonly (readonly string[])[]
  readonly words: Readonly<Record<string, readonly string[]>>
}

const patterns = new Map<string, () => Pattern>()

function patternOf(name: string): Pattern {
  const pattern = patterns.get(name) ?? once(() => dataOf<Pattern>('made', `${name}.yaml`)!)
  patterns.set(name, pattern)
  return pattern()
}

function filled(sentence: string, no: number, { words }: Pattern, chance: () => number): string {
  return sentence.replace(/\{(\w+)\}/g, (_, word: string) => (word === 'no' ? String(no) : pick(words[word]!, chance)))
}

/** One saying out of a file of `made/`. */
export function fillings(from: string, no: number, chance: () => number, words: Pattern['words'] = {}): string {
  const file = patternOf(from)
  const pattern = { ...file, words: { ...file.words, ...words } }
  return filled(pick(pattern.paragraphs[no % pattern.paragraphs.length]!, chance), no + 1, pattern, chance)
}

/** A work too large for anybody to write: the same words at every start. */
export function madeEntries(work: string, locale: string, made: Made): readonly ChapterEntry[] {
  const file = patternOf(made.from)
  const pattern = { ...file, words: { ...file.words, ...made.words } }
  return Array.from({ length: made.chapters }, (_, index): ChapterEntry => {
    const no = index + 1
    const chance = chancesOf(`${work}-${no}`)
    const title = filled(pattern.title, no, pattern, chance)
    const read = once((): Chapter => {
      const { paragraphs: lists } = pattern
      const paragraphs = Array.from({ length: made.paragraphs ?? lists.length }, (_, at) =>
        text(filled(pick(lists[at % lists.length]!, chance), made.paragraphs ? at + 1 : no, pattern, chance)),
      )
      return { work, chapter_no: no, title, locale, paragraphs }
    })
    return { id: chapterIdOf(work, no), no, title, read: (wanted = locale) => (wanted === locale ? read() : null) }
  })
}
