import type { ReaderEssayTopic } from '../../api/essays/essay'

/** A topic as an author writes it into the text: "#rain". */
interface EssayTopicToken {
  /** Where it stands in the text, with its mark. */
  readonly start: number
  readonly end: number
  readonly name: string
}

const longestName = 20
const notInNames = /[\s#/\\\p{Cc}\p{Cf}\p{Z}]/u
/** What signs may not stand for: the wide slash is a slash, and an accent of its own is one above a blank. */
const notMeantInNames = /[#/\\]|\s\p{M}/u
/** A mark behind one of these belongs to a word, an address or a path. */
const beforeNoTopic = /[\w/.\-?=&%+~@\\]/

/** Two names with the same key are one topic, however wide or large their letters are. */
export const essayTopicKey = (name: string): string =>
  name
    .replace(/[！-～]/g, (wide) => String.fromCodePoint(wide.codePointAt(0)! - 0xfee0))
    .trim()
    .toLowerCase()

export const isEssayTopicName = (name: string): boolean =>
  name !== '' &&
  [...name].length <= longestName &&
  !notInNames.test(name) &&
  !notMeantInNames.test(name.normalize('NFKC'))

export const essayTopicTokens = (text: string): readonly EssayTopicToken[] =>
  [...text.matchAll(/[#＃]([^\s#＃]+)/g)].flatMap(({ index: start, 0: { length }, 1: name = '' }) =>
    isEssayTopicName(name) && !beforeNoTopic.test(text.charAt(start - 1)) ? [{ start, end: start + length, name }] : [],
  )

/** How many topics an essay can have. */
export const mostEssayTopics = 5

/** The topics that a text names, each once, as it was first written. */
export const essayTopicNames = (text: string): readonly string[] => [
  ...essayTopicTokens(text)
    .reduce(
      (names, { name }) => (names.has(essayTopicKey(name)) ? names : names.set(essayTopicKey(name), name)),
      new Map<string, string>(),
    )
    .values(),
]

/** A topic that is being written: from its mark to the caret, and on to where the word ends. */
export interface EssayTopicQuery {
  readonly start: number
  readonly end: number
  /** As far as the caret. */
  readonly name: string
}

/** None where the caret stands in no topic. */
export function essayTopicAt(text: string, caret: number): EssayTopicQuery | null {
  const start = text.slice(0, caret).search(/[#＃][^\s#＃]*$/)
  if (start < 0 || beforeNoTopic.test(text.charAt(start - 1))) return null
  const name = text.slice(start + 1, caret)
  if (name !== '' && !isEssayTopicName(name)) return null
  const rest = text.slice(caret).search(/[\s#＃]/)
  return { start, end: rest < 0 ? text.length : caret + rest, name }
}

/** A piece of an essay's text; with a topic it leads there. */
interface EssayTextPiece {
  readonly text: string
  readonly topic: ReaderEssayTopic | null
}

/** Only topics that the essay really has lead anywhere. */
export function essayTextPieces(text: string, topics: readonly ReaderEssayTopic[]): readonly EssayTextPiece[] {
  const known = new Map(
    topics.flatMap((topic) => [topic.key, essayTopicKey(topic.displayName)].map((key) => [key, topic])),
  )
  const pieces: EssayTextPiece[] = []
  let from = 0
  for (const { start, end, name } of essayTopicTokens(text)) {
    const topic = known.get(essayTopicKey(name))
    if (!topic) continue
    pieces.push({ text: text.slice(from, start), topic: null }, { text: text.slice(start, end), topic })
    from = end
  }
  return [...pieces, { text: text.slice(from), topic: null }].filter(({ text }) => text !== '')
}
