import { isJsonObject, type Json, jsonMap } from '../../core/json'
import { parseStoredJson } from '../../core/storage/stored-json'
import { Failure } from '../../platform/failure'

class TrackFailure extends Failure {}

type Point = readonly [x: number, y: number]

/** Points over a surface in the film, row by row from its top left corner. */
export interface TrackGrid {
  readonly columns: number
  readonly rows: number
  readonly points: readonly Point[]
}

export interface Box {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

type GridName = 'screen' | 'pageL' | 'pageR'

const numberIn = (map: Json, key: string, isWhole = false): number => {
  const value = map[key]
  const isRight = typeof value === 'number' && (!isWhole || Number.isInteger(value))
  if (!isRight) throw new TrackFailure(`${key} is no number`)
  return value
}

const mapIn = (map: Json, key: string): Json => {
  const value = map[key]
  if (!isJsonObject(value)) throw new TrackFailure(`${key} is no object`)
  return value
}

/** Where the phone's face and the pages of the book lie in the picture of the desk, in pixels of the film. */
export class OnboardingTrack {
  private constructor(
    readonly width: number,
    readonly height: number,
    private readonly grids: ReadonlyMap<string, TrackGrid>,
  ) {}

  static parse(text: string): OnboardingTrack {
    const json = jsonMap(parseStoredJson(text))
    const data = mapIn(json, 'data')
    const grids = new Map<string, TrackGrid>()
    for (const [name, shape] of Object.entries(mapIn(json, 'grids'))) {
      const [columns, rows] = [numberIn(jsonMap(shape), 'cols', true), numberIn(jsonMap(shape), 'rows', true)]
      const [first] = (data[name] ?? []) as readonly (readonly number[] | null)[]
      // Other frames are kept for whoever films on; the reader only sees the desk at rest.
      if (first?.length === columns * rows * 2) grids.set(name, { columns, rows, points: pairs(first) })
    }
    return new OnboardingTrack(numberIn(json, 'w'), numberIn(json, 'h'), grids)
  }

  grid = (name: GridName): TrackGrid | null => this.grids.get(name) ?? null

  /** The smallest box around a surface. */
  bounds(name: GridName): Box | null {
    const points = this.grid(name)?.points
    if (!points) return null
    const [x, y] = [points.map((point) => point[0]), points.map((point) => point[1])]
    return { left: Math.min(...x), top: Math.min(...y), right: Math.max(...x), bottom: Math.max(...y) }
  }

  /** As a style: lays a thing of this size onto the phone's face. Null when the film shows no face. */
  ontoScreen(width: number, height: number): string | null {
    const grid = this.grid('screen')
    if (!grid) return null
    const { columns, rows, points } = grid
    const corners = [0, columns - 1, columns * (rows - 1), columns * rows - 1].map((place) => points[place]!)
    return quadMatrix(width, height, corners as unknown as Corners)
  }
}

const pairs = (numbers: readonly number[]): readonly Point[] =>
  Array.from({ length: numbers.length / 2 }, (_, place) => {
    const point = [numbers[2 * place], numbers[2 * place + 1]]
    if (!point.every(Number.isFinite)) throw new TrackFailure('A point is no number')
    return point as unknown as Point
  })

type Corners = readonly [topLeft: Point, topRight: Point, bottomLeft: Point, bottomRight: Point]

/** Of the thing, this much on each side lies just outside the corners, so that no seam shows. */
const bleed = 0.002

/** The projection that brings the corners of a box to four points. */
export function quadMatrix(width: number, height: number, [tl, tr, bl, br]: Corners): string | null {
  const [dx1, dx2, dx3] = [tr[0] - br[0], bl[0] - br[0], tl[0] - tr[0] + br[0] - bl[0]]
  const [dy1, dy2, dy3] = [tr[1] - br[1], bl[1] - br[1], tl[1] - tr[1] + br[1] - bl[1]]
  const area = dx1 * dy2 - dx2 * dy1
  if (area === 0) return null
  const [g, h] = [(dx3 * dy2 - dx2 * dy3) / area, (dx1 * dy3 - dx3 * dy1) / area]
  const [a, b] = [tr[0] - tl[0] + g * tr[0], bl[0] - tl[0] + h * bl[0]]
  const [d, e] = [tr[1] - tl[1] + g * tr[1], bl[1] - tl[1] + h * bl[1]]
  const [w, t] = [width * (1 - 2 * bleed), height * (1 - 2 * bleed)]
  const edge = bleed / (1 - 2 * bleed)
  const columns = [
    [a / w, d / w, 0, g / w],
    [b / t, e / t, 0, h / t],
    [0, 0, 1, 0],
    [tl[0] - (a + b) * edge, tl[1] - (d + e) * edge, 0, 1 - (g + h) * edge],
  ]
  return `matrix3d(${columns.flat().join(', ')})`
}
