import { plain, type TextKind } from './text-kinds'

type Chosen<Word, Result, Read> = Read extends (...values: infer Values) => string
  ? (word: Word, ...values: Values) => Result
  : (word: Word) => Result

interface Choice<Read> {
  /** What kind of text each word names. */
  readonly of?: TextKind<Read>
}

interface OpenChoice<Read, Otherwise extends string | null> extends Choice<Read> {
  /** For words nobody has heard of: the name of another text, or null for none. */
  readonly otherwise: Otherwise
}

type ServerWord = string | null | undefined

/**
 * One text of several, chosen by a word. A list names texts below the member's own place ("status.ready"), or where
 * the place has a `*` ("scenes.*.title"); a table names texts of the group itself. Words from the server may be any, so
 * there it must be told what an unknown one gives.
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

/**
 * For words that the server may add at any time: whichever the catalogues have below the member's place are known, and
 * no code has to learn them.
 */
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
