import type { ScreenInsets } from '../../../platform/screen'
import { type Callout, calloutArrowHeight, calloutTipMargin } from './callout-path'

const toolbarRowHeight = 62
/** Between the arrow and the selected words. */
const gap = 5
/** Around the bubble, beside what notches and system bars take. */
const margin = 8
const widest = 460
const rowSides = 8
const cell = { narrowest: 58, widest: 88 }

interface Point {
  readonly x: number
  readonly y: number
}

/** Points beside the selected words at which the menu may aim. */
export interface ToolbarAnchors {
  readonly above: Point
  /** Null when the words go on below what is seen. */
  readonly below: Point | null
}

export interface ToolbarPlace extends Callout {
  readonly left: number
  readonly top: number
  readonly cellMinWidth: number
}

const clamp = (value: number, low: number, high: number) => Math.min(Math.max(value, low), Math.max(low, high))

/** Under the selected words where there is room, else over them. */
export function readerToolbarPlace(
  { above, below }: ToolbarAnchors,
  entryCount: number,
  window: { readonly width: number; readonly height: number },
  screen: ScreenInsets,
): ToolbarPlace {
  const safe = {
    left: screen.left + margin,
    top: screen.top + margin,
    right: window.width - screen.right - margin,
    bottom: window.height - screen.bottom - margin,
  }
  const available = Math.min(Math.max(0, safe.right - safe.left), widest)
  const natural = entryCount * cell.narrowest + 2 * rowSides
  const width = entryCount > 2 ? available : Math.min(available, natural + 2 * rowSides)
  const share = (width - 2 * rowSides) / entryCount
  const height = toolbarRowHeight + calloutArrowHeight

  const isBelow = below !== null && below.y + gap + height <= safe.bottom
  const anchor = isBelow ? below : above
  const left = clamp(anchor.x - width / 2, safe.left, safe.right - width)
  return {
    left,
    top: clamp(isBelow ? anchor.y + gap : anchor.y - gap - height, safe.top, safe.bottom - height),
    width,
    height,
    pointsUp: isBelow,
    tip: clamp(anchor.x - left, calloutTipMargin, width - calloutTipMargin),
    cellMinWidth: width > natural ? Math.min(cell.widest, share) : cell.narrowest,
  }
}
