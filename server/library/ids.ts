import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'

/** Makes the id of something from its name, so that it is the same at every start. */
export function idOf(kind: string, name: string): string {
  const digits = bytesToHex(sha256(utf8ToBytes(`${kind}/${name}`)))
  const parts = [digits.slice(0, 8), digits.slice(8, 12), `5${digits.slice(13, 16)}`, `8${digits.slice(17, 20)}`]
  return [...parts, digits.slice(20, 32)].join('-')
}

/** A chapter is named after its work and its number. */
export const chapterName = (work: string, no: number): string => `${work}-${no}`
export const chapterIdOf = (work: string, no: number): string => idOf('chapter', chapterName(work, no))

/** Each chapter has one translation a language. */
export const candidateIdOf = (chapterId: string, locale: string): string => idOf('candidate', `${chapterId}-${locale}`)

/** Numbers from 0 up to 1 that belong to the name: for whatever has to look as if it had come about by chance. */
export function chancesOf(name: string): () => number {
  let state = Number.parseInt(idOf('chance', name).slice(0, 8), 16)
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}

export const pick = <T>(items: readonly T[], chance: () => number): T => items[Math.floor(chance() * items.length)]!
