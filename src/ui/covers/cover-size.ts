/** Width to height of every cover. */
const coverAspect = 5 / 7

/** The width of the largest cover within the given bounds; 62 without any. */
export function coverWidthWithin(width?: number, height?: number): number {
  if (width === undefined && height === undefined) return 62
  return Math.min(width ?? Number.POSITIVE_INFINITY, (height ?? Number.POSITIVE_INFINITY) * coverAspect)
}
