/*
 * Bends an image over a grid of points by cutting it into triangles, two for each cell. warpPage
 * pairs every triangle of the flat image with its place on the canvas, and drawPiece finds the
 * affine map between them, clips and draws. The image must have loaded, because its natural size
 * sets the flat corners.
 */
import type { TrackGrid } from '../../common/scene/onboarding-track'

type Point = readonly [x: number, y: number]
type Triangle = readonly [Point, Point, Point]

/** How far each piece reaches over its neighbours, so that no light falls between them. */
const overlap = 0.6

/** Draws a flat picture onto a curved surface, in many small pieces. */
export function warpPage(pen: CanvasRenderingContext2D, page: HTMLImageElement, grid: TrackGrid): void {
  const { columns, rows, points } = grid
  const { naturalWidth: width, naturalHeight: height } = page
  // The points lie row after row: with 3 columns, column 2 of row 1 is point 5.
  const at = (column: number, row: number) => points[row * columns + column]!
  const on = (column: number, row: number): Point => [(column / (columns - 1)) * width, (row / (rows - 1)) * height]
  for (let row = 0; row < rows - 1; row++) {
    for (let column = 0; column < columns - 1; column++) {
      const [right, below] = [column + 1, row + 1]
      const upper = [
        [column, row],
        [right, row],
        [column, below],
      ] as const
      // Both triangles share the diagonal from top right to bottom left, so together they fill the
      // cell.
      const lower = [
        [right, row],
        [right, below],
        [column, below],
      ] as const
      for (const corners of [upper, lower]) {
        const from = corners.map(([c, r]) => on(c, r)) as unknown as Triangle
        const to = corners.map(([c, r]) => at(c, r)) as unknown as Triangle
        drawPiece(pen, page, from, to)
      }
    }
  }
}

function drawPiece(pen: CanvasRenderingContext2D, page: HTMLImageElement, from: Triangle, to: Triangle): void {
  const [[x0, y0], [x1, y1], [x2, y2]] = from
  const [[u0, v0], [u1, v1], [u2, v2]] = to
  const [px, py, qx, qy] = [x1 - x0, y1 - y0, x2 - x0, y2 - y0]
  // Twice the triangle's area, with a sign. It divides everything below, so an image of size 0
  // would give no usable map.
  const area = px * qy - qx * py
  // An edge of 100 flat pixels that becomes 50 wide on the canvas gives 0.5 here, if the other
  // edge stands upright before and after.
  const a = ((u1 - u0) * qy - (u2 - u0) * py) / area
  const b = ((u2 - u0) * px - (u1 - u0) * qx) / area
  const c = ((v1 - v0) * qy - (v2 - v0) * py) / area
  const d = ((v2 - v0) * px - (v1 - v0) * qx) / area
  pen.save()
  pen.beginPath()
  const [middleX, middleY] = [(u0 + u1 + u2) / 3, (v0 + v1 + v2) / 3]
  for (const [x, y] of to) {
    // Moves each corner 0.6 away from the middle. Closer than 1 to it, the corner moves by 0.6 of
    // its distance, which also avoids dividing by zero.
    const far = 1 + overlap / Math.max(1, Math.hypot(x - middleX, y - middleY))
    pen.lineTo(middleX + (x - middleX) * far, middleY + (y - middleY) * far)
  }
  // The clip is in canvas coordinates and must come before the transform, which is meant for the
  // image alone.
  pen.clip()
  pen.transform(a, c, b, d, u0 - a * x0 - b * y0, v0 - c * x0 - d * y0)
  // Only the part around the triangle is drawn, with a pixel to spare for the overlap, and kept
  // inside the image.
  const [left, top] = [Math.max(0, Math.min(x0, x1, x2) - 1), Math.max(0, Math.min(y0, y1, y2) - 1)]
  const width = Math.min(page.naturalWidth, Math.max(x0, x1, x2) + 1) - left
  const height = Math.min(page.naturalHeight, Math.max(y0, y1, y2) + 1) - top
  pen.drawImage(page, left, top, width, height, left, top, width, height)
  pen.restore()
}
