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
/** A mark behind one of these belongs to a word, an address or a path. */
const beforeNoTopic = /[\w/.\-?=&%+~@\\]/

/** Two names with the same key are one topic, however wide or large their letters are. */
const essayTopicKey = (name: string): string =>
  name
    .replace(/[！-～]/g, (wide) => String.fromCodePoint(wide.codePointAt(0)! - 0xfee0))
    .trim()
    .toLowerCase()

/** Signs that stand for others, such as the wide slash, are as good or bad as those. */
const isTopicName = (name: string): boolean =>
  [...name].length <= longestName && !notInNames.test(name) && !notInNames.test(name.normalize('NFKC'))

export const essayTopicTokens = (text: string): readonly EssayTopicToken[] =>
  [...text.matchAll(/[#＃]([^\s#＃]+)/g)].flatMap(({ index: start, 0: { length }, 1: name = '' }) =>
    isTopicName(name) && !beforeNoTopic.test(text.charAt(start - 1)) ? [{ start, end: start + length, name }] : [],
  )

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
