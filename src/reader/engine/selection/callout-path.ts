/** A bubble with an arrow, in pixels. */
export interface Callout {
  readonly width: number
  /** With the arrow. */
  readonly height: number
  /** The arrow is on the upper edge; else it points down. */
  readonly pointsUp: boolean
  /** Where the arrow's tip is, from the left. */
  readonly tip: number
}

export const calloutArrowHeight = 6.5
const arrowWidth = 13
const radius = 14

/** How near to a side the tip can be without the arrow reaching into a corner. */
export const calloutTipMargin = radius + arrowWidth / 2 + 2

/** The bubble's outline, drawn so far inside its box; the tip stays where it is. */
export function calloutPath({ width, height, pointsUp, tip }: Callout, inset = 0): string {
  const top = inset + (pointsUp ? calloutArrowHeight : 0)
  const bottom = height - inset - (pointsUp ? 0 : calloutArrowHeight)
  const right = width - inset
  const corner = Math.max(0, radius - inset)
  const half = arrowWidth / 2
  const arc = (x: number, y: number) => `A${corner} ${corner} 0 0 1 ${x} ${y}`
  return [
    `M${inset + corner} ${top}`,
    pointsUp ? `H${tip - half}L${tip} ${inset}L${tip + half} ${top}` : '',
    `H${right - corner}${arc(right, top + corner)}V${bottom - corner}${arc(right - corner, bottom)}`,
    pointsUp ? '' : `H${tip + half}L${tip} ${height - inset}L${tip - half} ${bottom}`,
    `H${inset + corner}${arc(inset, bottom - corner)}V${top + corner}${arc(inset + corner, top)}Z`,
  ].join('')
}
