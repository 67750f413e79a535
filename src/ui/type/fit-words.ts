/** How wide a letter is in ems, as bold words have it on average. They need not be measured: covers come by the hundred. */
const letter = 0.6
/** In parts of the size. Smaller letters could hardly be read. */
const smallest = 0.7
/** Scripts without capitals break between any two letters, or have no hyphen. */
const word = /[\p{sc=Latin}\p{sc=Greek}\p{sc=Cyrillic}][^\s\p{Pd}\p{Lo}]*/gu
const withinWord = /(?<=\p{L}{3})(?=\p{L}{3})/gu

/**
 * Keeps the words of a title whole in lines of so many ems: in smaller letters, and where these aren't enough, with a hyphen at
 * the line's end.
 */
export function fitWords(title: string, line: number): { readonly text: string; readonly share: number } {
  const room = line / letter
  const longest = Math.max(room, ...(title.match(word) ?? []).map(({ length }) => length))
  const share = Math.max(smallest, room / longest)
  const text = title.replace(word, (it) => (it.length * smallest > room ? it.replace(withinWord, '\u00ad') : it))
  return { text, share }
}
