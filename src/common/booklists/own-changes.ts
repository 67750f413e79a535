type Ids = readonly string[]
type Merge<T> = (before: T, own: T, theirs: T) => T

/**
 * Puts what this reader has changed into what others have made of the same thing since, try after try: nobody knows whether
 * one without an answer has arrived.
 */
export function mergingTries<T>(merge: Merge<T>): Merge<T> {
  const tries: T[] = []
  return (before, own, theirs) => {
    tries.push(own)
    let merged = theirs
    for (const wish of tries) {
      merged = merge(before, wish, merged)
      before = wish
    }
    return merged
  }
}

export const withOwnText: Merge<string> = (before, own, theirs) => (own === before ? theirs : own)

/** What a request says of a list that it leaves as it is: nothing. */
export const unlessSame = (wanted: Ids, present: Ids): Ids | undefined =>
  JSON.stringify(wanted) === JSON.stringify(present) ? undefined : wanted

/**
 * A list that others may have changed since this reader began: theirs, with what this reader has added, taken out and
 * moved. What the others have added stands behind the same neighbour.
 */
export function withOwnChanges(before: Ids, own: Ids, theirs: Ids): Ids {
  const kept = before.filter((id) => own.includes(id))
  const added = own.filter((id) => !before.includes(id))
  const left = theirs.filter((id) => own.includes(id) || !before.includes(id))
  const hasMoved = own.some((id, place) => id !== [...kept, ...added][place])
  if (!hasMoved) return [...left, ...added.filter((id) => !left.includes(id))]
  const merged = own.filter((id) => left.includes(id) || added.includes(id))
  left.forEach((id, place) => {
    if (!merged.includes(id)) merged.splice(merged.indexOf(left[place - 1] ?? '') + 1, 0, id)
  })
  return merged
}
