// Every range costs a little whenever the page changes, so there is only one.
let range: Range | undefined

/** The boxes, by the window's coordinates, of a part of a text, or of all that an element holds. */
export function nodeRects(node: Node, start?: number, end?: number): DOMRectList {
  range ??= document.createRange()
  if (start === undefined || end === undefined) range.selectNodeContents(node)
  else {
    range.setStart(node, start)
    range.setEnd(node, end)
  }
  return range.getClientRects()
}
