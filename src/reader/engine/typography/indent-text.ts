const objectReplacement = '\ufffc'
export const wordJoiner = '\u2060'

/**
 * Stands for `length` characters of white space at the start of a line: a box of the indent's width, and word joiners
 * that take no room, so that every offset behind them stays where it was.
 */
export const readerIndentText = (length: number): string => objectReplacement + wordJoiner.repeat(length - 1)
