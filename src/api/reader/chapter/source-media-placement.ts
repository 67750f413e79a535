/*
 * Turns an untyped JSON list into a tree of media leaves and groups. parseLayout walks a list and
 * hands each element to parseNode, which calls back into the walk for a group's children. An
 * element that fits neither shape is dropped while its siblings stay.
 */
import { type Json, jsonMap, jsonTrimmedOrNull } from '../../../core/json'

/** A media run's place among the others of its block, as the source book arranged them. */
export interface ReaderSourceMediaLeaf {
  /** Position in the paragraph's media runs. */
  readonly run: number
  readonly role: string | null
  readonly weight: number
}

export interface ReaderSourceMediaGroup {
  readonly axis: 'row' | 'column'
  readonly weight: number
  readonly children: readonly ReaderSourceMediaPlacement[]
}

export type ReaderSourceMediaPlacement = ReaderSourceMediaLeaf | ReaderSourceMediaGroup

// A book's arrangement is small; these bounds only stop a damaged or hostile one.
const maxNodes = 128
const maxDepth = 6

export const ReaderSourceMediaPlacement = {
  // Works because parseNode never puts an axis on a leaf.
  isGroup: (node: ReaderSourceMediaPlacement): node is ReaderSourceMediaGroup => 'axis' in node,

  parseLayout(value: unknown): readonly ReaderSourceMediaPlacement[] {
    // Declared outside parse so that all levels draw on one count; inside it, each group would get
    // 128 nodes of its own.
    let budget = maxNodes

    const parse = (list: unknown, depth: number): readonly ReaderSourceMediaPlacement[] => {
      const nodes: ReaderSourceMediaPlacement[] = []
      if (!Array.isArray(list) || depth > maxDepth) return nodes
      for (const element of list) {
        if (budget === 0) break
        // Paid before the element is read, so a dropped one costs as much as a kept one.
        budget -= 1
        const node = parseNode(jsonMap(element), (children) => parse(children, depth + 1))
        if (node) nodes.push(node)
      }
      return nodes
    }

    return parse(value, 1)
  },
}

function parseNode(
  map: Json,
  parseChildren: (value: unknown) => readonly ReaderSourceMediaPlacement[],
): ReaderSourceMediaPlacement | null {
  const { run, axis } = map
  const weight = weightOf(map.weight)
  if (run != null) {
    // An element with both a run and an axis or children is ambiguous, and is dropped.
    const isLeaf = Number.isInteger(run) && (run as number) >= 0 && axis == null && map.children == null
    return isLeaf ? { run: run as number, role: jsonTrimmedOrNull(map, 'role'), weight } : null
  }
  if (axis !== 'row' && axis !== 'column') return null
  const children = parseChildren(map.children)
  // Dropping an empty group can empty its parent too, which then goes the same way.
  return children.length === 0 ? null : { axis, weight, children }
}

/**
 * Out of bounds means the default, not the nearest bound: 20 gives 1, not 12.
 */
const weightOf = (value: unknown) => (typeof value === 'number' && value >= 0.1 && value <= 12 ? value : 1)
