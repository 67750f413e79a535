/** Between the books of a row, in pixels. */
export const shelfGap = 12
const widestBook = 120

export function shelfColumns(width: number): number {
  return width < 600 ? 3 : Math.max(1, Math.floor((width + shelfGap) / (widestBook + shelfGap)))
}

/** Three books fill a phone; on wider screens they keep their size and their number grows. */
export function shelfBookWidth(width: number): number {
  return width < 600 ? Math.floor((width - 2 * shelfGap) / 3) : widestBook
}

/** The last book is cut, so that the reader sees that the rail goes on. */
export function railBookWidth(width: number, padding: number): number {
  const visible = 3.4
  return Math.min(widestBook, Math.floor((width - 2 * padding - (visible - 1) * shelfGap) / visible))
}
