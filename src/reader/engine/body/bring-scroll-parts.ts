type ScrollParts = typeof import('./scroll-parts')

let known: ScrollParts | null = null

/** What only those need who read chapters as scrolls. A chapter is laid out as one when it is there, not before. */
export const knownScrollParts = (): ScrollParts | null => known

export async function bringScrollParts(): Promise<ScrollParts> {
  known ??= await import('./scroll-parts')
  return known
}
