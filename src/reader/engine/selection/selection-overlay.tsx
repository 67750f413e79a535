import { useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import { useEscape } from '../../../ui/controls/use-escape'
import type { VerticalSpan } from '../cards/floating-place'
import { seenSpan } from '../page/seen-span'
import { ReaderTextSlice } from '../values/text-page'
import { copyReaderText } from './copy-reader-text'
import type { ReaderSelectionMenuActions } from './menu-actions'
import type { ReaderSelection, Selected } from './reader-selection'
import { pageAround, selectableTextsIn } from './selectable-text'
import { type SelectedPiece, selectedPiece } from './selected-piece'
import { type SelectionEdge, type SelectionEdges, selectionEdges } from './selection-edges'
import { SelectionHandle, selectionHandleSize } from './selection-handle'
import { SelectionMagnifier } from './selection-magnifier'
import styles from './selection-overlay.module.css'
import { readerSelectedText, readerSelectionSpan, readerTextSelectionOf } from './selection-spans'
import { ReaderSelectionToolbar } from './selection-toolbar'
import type { ReaderTextSelection } from './text-selection'
import type { ToolbarAnchors } from './toolbar-place'
import { ViewMoves } from './view-moves'

interface SelectionOverlayProps {
  readonly selection: ReaderSelection
  readonly selected: Selected
  readonly actionsOf?: (selection: ReaderTextSelection) => ReaderSelectionMenuActions
}

/** What stands over a page while words are selected: handles, the magnifier and the menu. */
export function SelectionOverlay({ selection, selected, actionsOf }: SelectionOverlayProps) {
  const { pieces, isNative, held } = selected
  const layer = useRef<HTMLDivElement>(null)
  const moves = useMemo(() => new ViewMoves(), [])
  const page = pageAround(pieces[0]!.laidOut.element)

  useLayoutEffect(() => {
    layer.current!.showPopover()
  }, [])
  useEscape(
    () => selection.clearIfAny(),
    () => !layer.current!.closest('[inert]'),
  )
  useLayoutEffect(() => (page ? moves.follow(page) : undefined), [page])

  moves.count.value
  const edges = page && selectionEdges(pieces)
  const lastPage = useRef(page)
  if (page) lastPage.current = page
  // Other text took the place of the selected words, or the same words were drawn anew.
  useLayoutEffect(() => {
    if (edges) return
    const again = isNative || !lastPage.current ? [] : findAgain(pieces, lastPage.current)
    if (selectionEdges(again)) selection.select({ ...selected, pieces: again })
    else selection.clearIfAny()
  })

  const seen = (page && seenSpan(page)) ?? { top: 0, bottom: innerHeight }
  const isAtRest = !held && !moves.isMoving.value
  const anchors = useRef<ToolbarAnchors | null>(null)
  // Words that are drawn anew are found again at once: their menu stays, or a tap would hit what comes up in its place.
  if (edges) anchors.current = isAtRest ? toolbarAnchors(edges, seen, isNative ? 0 : selectionHandleSize) : null
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: keeps the browser's selection while its menu is used.
    <div ref={layer} popover="manual" class={styles.layer} onMouseDown={(event) => event.preventDefault()}>
      {edges &&
        !isNative &&
        (['start', 'end'] as const).map((side) => (
          <SelectionHandle key={side} side={side} edge={edges[side]} isShown={isEdgeSeen(edges[side], seen)} />
        ))}
      {edges && held && (
        <SelectionMagnifier page={page} pieces={pieces} point={{ x: held.x, y: heldLine(edges, held) }} />
      )}
      {anchors.current && (
        <Toolbar selection={selection} selected={selected} actionsOf={actionsOf} anchors={anchors.current} />
      )}
    </div>
  )
}

function Toolbar({ selection, selected, actionsOf, anchors }: SelectionOverlayProps & { anchors: ToolbarAnchors }) {
  const text = readerSelectedText(selected.pieces)
  const passage = readerTextSelectionOf(selected.pieces)
  const copy = () => {
    selection.clearIfAny()
    void copyReaderText(text)
  }
  return (
    <ReaderSelectionToolbar
      anchors={anchors}
      actions={(passage && actionsOf?.(passage)) ?? {}}
      onCopy={text === '' ? null : copy}
      onDismiss={() => selection.clearIfAny()}
    />
  )
}

/** The selected words on a page whose text was drawn anew, as when its typeface arrives. None when they aren't there. */
function findAgain(pieces: readonly SelectedPiece[], page: Element): readonly SelectedPiece[] {
  const spans = pieces.flatMap((piece) => readerSelectionSpan(piece) ?? [])
  const found = selectableTextsIn(page).flatMap((text) => {
    const { slice } = text
    const own = spans.filter(({ paragraphIndex }) => paragraphIndex === slice?.paragraphIndex)
    if (!slice || own.length === 0) return []
    const start = Math.max(slice.start, Math.min(...own.map((span) => span.start)))
    const end = Math.min(slice.end, Math.max(...own.map((span) => span.end)))
    const inText = (offset: number) => ReaderTextSlice.displayOffset(slice, offset)
    return start < end ? [selectedPiece(text, inText(start), inText(end))] : []
  })
  return readerSelectedText(found) === readerSelectedText(pieces) ? found : []
}

const middle = ({ top, bottom }: SelectionEdge) => (top + bottom) / 2

/** A text may reach beyond what is seen of its page. */
const isEdgeSeen = (edge: SelectionEdge, seen: VerticalSpan): boolean =>
  middle(edge) >= seen.top && middle(edge) <= seen.bottom

/** The middle of the line that a finger is on, which may itself be beyond the text. */
function heldLine({ start, end }: SelectionEdges, { x, y }: { readonly x: number; readonly y: number }): number {
  const distance = (edge: SelectionEdge) => Math.hypot(edge.x - x, middle(edge) - y)
  return middle(distance(start) < distance(end) ? start : end)
}

/** Where a menu may point at the selected words; null while none of them are seen. `room` is what their handles take. */
function toolbarAnchors(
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
