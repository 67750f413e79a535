/** By this `data-key` tests, and whoever looks for a place in the text, find a piece of a paragraph on the page. */
export const readerParagraphKey = (paragraphIndex: number, start: number): string =>
  `reader-paragraph-${paragraphIndex}-${start}`
