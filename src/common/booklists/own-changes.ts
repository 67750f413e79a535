type Ids = readonly string[]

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
