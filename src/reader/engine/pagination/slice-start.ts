/** Behind a line feed, if there is one at the offset. */
export function afterLineFeed(text: string, offset: number): number {
  if (text.startsWith('\r\n', offset)) return offset + 2
  return text[offset] === '\n' || text[offset] === '\r' ? offset + 1 : offset
}

/** Where the text goes on after a piece of it: never with the line feed or the spaces at which the piece ended. */
export function nextSliceStart(text: string, end: number): number {
  let start = afterLineFeed(text, end)
  while (text[start] === ' ') start++
  return start
}
