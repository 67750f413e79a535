import { graphemes } from '../../../core/graphemes'

const words = new Intl.Segmenter(undefined, { granularity: 'word' })

/** White space, and what stands for it in a text as it is drawn. */
const blank = /[\s\ufffc\u2060\u00ad]/

export interface TextRange {
  readonly start: number
  readonly end: number
}

/** The word at a character: in a gap the one before it, in front of a line the first one. Null in an empty text. */
export function wordAt(text: string, at: number): TextRange | null {
  let near = Math.min(at, text.length - 1)
  while (near > 0 && blank.test(text[near]!)) near--
  while (near < text.length && blank.test(text[near]!)) near++
  const word = words.segment(text).containing(near)
  return word ? { start: word.index, end: word.index + word.segment.length } : null
}

/** Moves a place out of a character of several units, and out of an indent, which has no words. */
export function characterBoundary(text: string, offset: number): number {
  let at = offset
  while (/[\ufffc\u2060]/.test(text[at] ?? '')) at++
  const character = graphemes.segment(text).containing(at)
  return !character || character.index === at ? at : character.index + character.segment.length
}

/** Where the character before a place begins. */
export const characterBefore = (text: string, offset: number): number =>
  graphemes.segment(text).containing(offset - 1)?.index ?? 0
