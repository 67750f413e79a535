import type { VerticalSpan } from '../cards/floating-place'
import type { SelectionEdge, SelectionEdges } from './selection-edges'
import type { ToolbarAnchors } from './toolbar-place'

const middle = ({ top, bottom }: SelectionEdge) => (top + bottom) / 2

/** A text may reach beyond what is seen of its page. */
export const isEdgeSeen = (edge: SelectionEdge, seen: VerticalSpan): boolean =>
  middle(edge) >= seen.top && middle(edge) <= seen.bottom

/** The middle of the line that a finger is on, which may itself be beyond the text. */
export function heldLine({ start, end }: SelectionEdges, { x, y }: { readonly x: number; readonly y: number }): number {
  const distance = (edge: SelectionEdge) => Math.hypot(edge.x - x, middle(edge) - y)
  return middle(distance(start) < distance(end) ? start : end)
}

/** Where a menu may point at the selected words; null while none of them are seen. `room` is what their handles take. */
export function toolbarAnchors(
  { start, end, bottom }: SelectionEdges,
  seen: VerticalSpan,
  room: number,
): ToolbarAnchors | null {
  if (end.bottom <= seen.top || start.top >= seen.bottom) return null
  const x = start.top === end.top ? (start.x + end.x) / 2 : innerWidth / 2
  return {
    above: { x, y: Math.max(start.top, seen.top) },
    below: isEdgeSeen(end, seen) ? { x, y: Math.max(bottom, end.bottom + room) } : null,
  }
}
