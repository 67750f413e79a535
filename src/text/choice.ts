import { plain, type TextKind } from './text-kinds'

type Chosen<Word, Result, Read> = Read extends (...values: infer Values) => string
  ? (word: Word, ...values: Values) => Result
  : (word: Word) => Result

interface Choice<Read> {
  /** When the texts are not plain ones: `{ of: format('count') }`. */
  readonly of?: TextKind<Read>
}

interface OpenChoice<Read, Otherwise extends string | null> extends Choice<Read> {
  /** The name of the text for an unknown word; null for no text. */
  readonly otherwise: Otherwise
}

type ServerWord = string | null | undefined

/**
 * One of several texts, picked by a word: `status: choice(['ready', 'failed'])` reads as `text.status('ready')` and shows
 * the text "status.ready". Where the word stands in the middle of the key, a `*` marks its place ("scenes.*.title").
 * A table names the text for each word: `choice({ wrong_word: 'reasonWord' })`. The server may send words that we don't
 * know: `otherwise` names the text for these. The app's own words go without, so that types tell which one has no text.
 */
export function choice<const Word extends string, Read = string>(
  words: readonly Word[] | Readonly<Record<Word, string>>,
  options?: Choice<Read>,
): TextKind<Chosen<Word, string, Read>>
export function choice<Otherwise extends string | null, Read = string>(
  words: readonly string[] | Readonly<Record<string, string>>,
  options: OpenChoice<Read, Otherwise>,
): TextKind<Chosen<ServerWord, Otherwise extends null ? string | null : string, Read>>
export function choice(
  words: readonly string[] | Readonly<Record<string, string>>,
  { of = plain, otherwise }: { of?: TextKind<unknown>; otherwise?: string | null } = {},
): TextKind<unknown> {
  const isList = Array.isArray(words)
  const names = new Map<ServerWord, string>(isList ? words.map((word) => [word, word]) : Object.entries(words))
  const place = (key: string, name: string) => (key.includes('*') ? key.replace('*', name) : `${key}.${name}`)
  return {
    path: isList ? undefined : '*',
    read:
      (catalog, key) =>
      (word: ServerWord, ...values: unknown[]) => {
        const name = names.get(word) ?? (otherwise === undefined ? String(word) : otherwise)
        if (name === null) return null
        const text = of.read(catalog, place(key, name))
        return typeof text === 'function' ? text(...values) : text
      },
    wanted: (key) =>
      [...new Set([...names.values(), ...(otherwise ? [otherwise] : [])])].flatMap((name) =>
        of.wanted(place(key, name)),
      ),
  }
}

/** For words that the server may add at any time: a new one needs a text in the catalogues, but no change of code. */
export function openChoice<Otherwise extends string | null>(options: {
  readonly otherwise: Otherwise
}): TextKind<(word: ServerWord) => Otherwise extends null ? string | null : string>
export function openChoice({ otherwise }: { otherwise: string | null }): TextKind<(word: ServerWord) => string | null> {
  return {
    read: (catalog, key) => (word) =>
      (word ? catalog.maybeText(`${key}.${word}`) : null) ?? (otherwise && catalog.text(`${key}.${otherwise}`)),
    wanted: (key) => [
      { key: `${key}.*`, placeholders: [], countedBy: null },
      ...(otherwise ? plain.wanted(`${key}.${otherwise}`) : []),
    ],
  }
}
