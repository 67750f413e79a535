export interface Placed<T> {
  readonly item: T
  /** Counted in the merged list; null for the end. */
  readonly position: number | null
}

/** Puts two kinds of things among the base, one after the other: the places of the second count the first. */
export const mergeByPosition = <T>(
  base: readonly T[],
  first: readonly Placed<T>[],
  second: readonly Placed<T>[],
): readonly T[] => insertByPosition(insertByPosition(base, first), second)

/** Things that want the same place follow each other in the order they came in. */
function insertByPosition<T>(base: readonly T[], items: readonly Placed<T>[]): readonly T[] {
  const end = Number.MAX_SAFE_INTEGER
  const merged = [...base]
  let last = -1
  for (const { item, position } of items.toSorted((a, b) => (a.position ?? end) - (b.position ?? end))) {
    const wanted = Math.min(Math.max(position ?? end, 0), merged.length)
    last = Math.max(wanted, last + 1)
    merged.splice(last, 0, item)
  }
  return merged
}
