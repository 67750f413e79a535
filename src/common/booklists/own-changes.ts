type Ids = readonly string[]
type With<Field extends string, T> = Readonly<Record<Field, T>>

/**
 * A text that others may have changed as well: theirs, unless this reader has changed it. `own` says how they found it and
 * what they have sent since: a try without an answer may have arrived.
 */
export function withOwnText<F extends string>(own: readonly With<F, string>[], theirs: With<F, string>, field: F) {
  const texts = own.map((it) => it[field])
  const [before, wanted = ''] = [texts[0], texts.at(-1)]
  return wanted === before && !texts.includes(theirs[field]) ? theirs[field] : wanted
}

/** The same for a list. */
export function withOwnList<F extends string>(own: readonly With<F, Ids>[], theirs: With<F, Ids>, field: F): Ids {
  const lists = own.map((it) => it[field])
  const merge = (merged: Ids, wanted: Ids, place: number) => withOwnChanges(lists[place] ?? [], wanted, merged)
  return lists.slice(1).reduce(merge, theirs[field])
}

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
