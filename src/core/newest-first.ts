/** Sorts dates from the newest on; what has no date comes last. */
export function compareNewestFirst(a: Date | null, b: Date | null): number {
  if (a === null || b === null) return Number(a === null) - Number(b === null)
  return b.getTime() - a.getTime()
}
