import { type Json, jsonInt, jsonMap, jsonTrimmedOrNull } from '../../../core/json'
import { type Field, flag, intWithin, type ModelOf, model, textOrNull, trimmedOrNull } from '../../../core/model'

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

const mediaLayout: Field<readonly ReaderSourceMediaPlacement[]> = (map) => {
  let budget = maxNodes
  const nodesIn = (parent: Json, key: string, depth: number): readonly ReaderSourceMediaPlacement[] => {
    const nodes: ReaderSourceMediaPlacement[] = []
    if (depth > maxDepth) return nodes
    for (const element of listIn(parent, key)) {
      if (budget === 0) break
      budget -= 1
      const node = nodeOf(jsonMap(element), depth)
      if (node) nodes.push(node)
    }
    return nodes
  }
  const nodeOf = (node: Json, depth: number): ReaderSourceMediaPlacement | null => {
    const { run, axis } = node
    const weight = within(node.weight, 0.1, 12) ?? 1
    if (run != null) {
      const isLeaf =
        typeof run === 'number' && Number.isInteger(run) && run >= 0 && axis == null && node.children == null
      return isLeaf ? { run, role: jsonTrimmedOrNull(node, 'role'), weight } : null
    }
    if (axis !== 'row' && axis !== 'column') return null
    const children = nodesIn(node, 'children', depth + 1)
    return children.length === 0 ? null : { axis, weight, children }
  }
  return nodesIn(map, 'media_layout', 1)
}

/** A length outside its bounds is a mistake of the source, not a wish for the nearest bound: it is dropped. */
const within = (value: unknown, min: number, max: number): number | null =>
  typeof value === 'number' && value >= min && value <= max ? value : null

const ems =
  (key: string, min: number, max: number): Field<number | null> =>
  (map) =>
    within(map[key], min, max)

const listIn = (map: Json, key: string): readonly unknown[] => (Array.isArray(map[key]) ? map[key] : [])

/** How a block stood in the source book. Lengths are in ems of the paragraph's font size. */
export const ReaderSourceLayout = model({
  preserveSpace: flag('preserve_space'),
  /** Line length in characters. */
  measure: (map) => within(jsonInt(map, 'measure'), 4, 120),
  direction: trimmedOrNull('direction'),
  firstIndent: ems('first_indent', -12, 12),
  hangingIndent: ems('hanging_indent', 0, 12),
  startIndent: ems('start_indent', 0, 12),
  spaceBefore: ems('space_before', 0, 6),
  spaceAfter: ems('space_after', 0, 6),
  lineIndents: (map): readonly number[] =>
    listIn(map, 'line_indents')
      .slice(0, 256)
      .map((indent) => within(indent, 0, 12) ?? 0),
  /** The printed marker of a list item, for example. */
  label: trimmedOrNull('label'),
  role: trimmedOrNull('role'),
  level: intWithin('level', 0, 6),
  literalText: textOrNull('literal_text'),
  columns: (map): readonly string[] => listIn(map, 'columns').filter((column) => typeof column === 'string'),
  mediaLayout,
  relatedParagraph: ({ related_paragraph: index }) => (Number.isInteger(index) ? within(index, 0, 0x7fffffff) : null),
})
export interface ReaderSourceLayout extends ModelOf<typeof ReaderSourceLayout> {}
