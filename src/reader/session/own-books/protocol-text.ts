/**
 * The server counts the paragraphs of a unit's text by rules of its own: blank lines part them, and what counts as white
 * space differs from the language's idea of it. Both sides have to agree to the character, or marks would move.
 */

// biome-ignore lint/suspicious/noControlCharactersInRegex: the server takes its separators of files for white space.
const protocolSpace = /[\t-\r\x1c- \u1680\u2000-\u2006\u2008-\u200a\u2028\u2029\u205f\u3000]/
const gap = /(?:\r\n|[\n\v\f\r\x85\u2028\u2029])[ \t\n\v\f\r]*(?:\r\n|[\n\v\f\r\x85\u2028\u2029])+/g

export interface TextRange {
  readonly start: number
  readonly end: number
}

/** What is left of a range of the text without the white space at its ends. */
export function protocolStripBounds(text: string, from = 0, to = text.length): TextRange {
  let [start, end] = [from, to]
  while (start < end && protocolSpace.test(text.charAt(start))) start++
  while (start < end && protocolSpace.test(text.charAt(end - 1))) end--
  return { start, end }
}

/** Where the paragraphs stand that the server numbers. */
export function protocolParagraphRanges(text: string): readonly TextRange[] {
  const whole = protocolStripBounds(text)
  const pieces: TextRange[] = []
  let { start } = whole
  for (const { 0: lines, index } of text.slice(whole.start, whole.end).matchAll(gap)) {
    pieces.push(protocolStripBounds(text, start, whole.start + index))
    start = whole.start + index + lines.length
  }
  pieces.push(protocolStripBounds(text, start, whole.end))
  return pieces.filter((piece) => piece.start < piece.end)
}

/** Within a paragraph, only these two end a line. */
export function linesOf(text: string, { start, end }: TextRange): readonly TextRange[] {
  const lines: TextRange[] = []
  let from = start
  while (from < end) {
    let to = from
    while (to < end && text[to] !== '\n' && text[to] !== '\r') to++
    lines.push({ start: from, end: to })
    from = to + (text[to] === '\r' && to + 1 < end && text[to + 1] === '\n' ? 2 : 1)
  }
  return lines
}

const shownSpaceBefore = /^[\s\x85]+/
const shownSpaceBehind = /[\s\x85]+$/

/** The text without what readers see as blank at its ends; `before` tells how much of it stood before the text. */
export function trimShown(text: string): { readonly text: string; readonly before: number } {
  const rest = text.replace(shownSpaceBefore, '')
  return { text: rest.replace(shownSpaceBehind, ''), before: text.length - rest.length }
}
