import type { Point, Size } from '../../../ui/viewer/zoom'

/** How a picture lies behind the square that is cut out: where its upper left corner is, seen from that of the square. */
export interface CropPlace extends Point {
  readonly scale: number
}

/** How far a picture may be magnified, from where it just covers the square. */
const largest = 4

export class CropFrame {
  constructor(
    private readonly picture: Size,
    /** Of the square, in pixels of the screen. */
    readonly side: number,
  ) {}

  get smallestScale(): number {
    return this.side / Math.min(this.picture.width, this.picture.height)
  }

  /** The whole shorter side shows, from the middle of the picture. */
  get first(): CropPlace {
    const { width, height } = this.picture
    const scale = this.smallestScale
    return { scale, x: (this.side - width * scale) / 2, y: (this.side - height * scale) / 2 }
  }

  /** What lay at `from` then lies at `to`; both seen from the square's corner. */
  moved(place: CropPlace, from: Point, to: Point, growth: number): CropPlace {
    const scale = this.possibleScale(place.scale * growth)
    const factor = scale / place.scale
    return { scale, x: to.x - (from.x - place.x) * factor, y: to.y - (from.y - place.y) * factor }
  }

  /** The nearest place where the picture covers the square. */
  settled(place: CropPlace): CropPlace {
    const scale = this.possibleScale(place.scale)
    const along = (offset: number, length: number) => Math.min(0, Math.max(offset, this.side - length * scale))
    return { scale, x: along(place.x, this.picture.width), y: along(place.y, this.picture.height) }
  }

  /** What the square shows, in pixels of the picture. */
  part(place: CropPlace) {
    const { scale, x, y } = this.settled(place)
    const side = Math.floor(this.side / scale)
    return { x: Math.round(Math.abs(x) / scale), y: Math.round(Math.abs(y) / scale), width: side, height: side }
  }

  private possibleScale = (scale: number): number =>
    Math.min(largest * this.smallestScale, Math.max(this.smallestScale, scale))
}
