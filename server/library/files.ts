import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { parse } from 'yaml'

const library = fileURLToPath(new URL('.', import.meta.url))

export const pathOf = (...names: readonly string[]): string => join(library, ...names)

/** The names of what lies in a folder of the library, in their order; none when there is no such folder. */
export const namesIn = (...folder: readonly string[]): readonly string[] =>
  existsSync(pathOf(...folder)) ? readdirSync(pathOf(...folder)).sort() : []

export const textOf = (...file: readonly string[]): string => readFileSync(pathOf(...file), 'utf8')

/** What a plain file says. One that can't be read is told of and left out; the rest of the library is served all the same. */
export function dataOf<T>(...file: readonly string[]): T | null {
  try {
    return parse(textOf(...file)) as T
  } catch (fault) {
    console.error(`server/library/${file.join('/')} can't be read: ${fault}`)
    return null
  }
}

/** Keeps what is made when it is first asked for. */
export function once<T>(make: () => T): () => T {
  let made: { readonly value: T } | null = null
  return () => {
    made ??= { value: make() }
    return made.value
  }
}
