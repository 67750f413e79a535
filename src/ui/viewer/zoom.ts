export interface Point {
  readonly x: number
  readonly y: number
}

/** A point q of the page is drawn at q × scale + (x, y). */
export interface Zoom extends Point {
  readonly scale: number
}

export interface Size {
  readonly width: number
  readonly height: number
}

const largest = 4
/** Fingers may press the picture a little smaller than the page; it springs back once they leave. */
const smallest = 0.8

export const Zoom = {
  none: { scale: 1, x: 0, y: 0 } as Zoom,

  isZoomed: (zoom: Zoom) => zoom.scale > 1.01,

  /** Scaled by a factor; what was drawn at `from` is then drawn at `to`. */
  moved(zoom: Zoom, from: Point, to: Point, growth: number): Zoom {
    const scale = Math.min(largest, Math.max(smallest, zoom.scale * growth))
    const factor = scale / zoom.scale
    return { scale, x: to.x - (from.x - zoom.x) * factor, y: to.y - (from.y - zoom.y) * factor }
  },

  /** The nearest position that shows as much of the picture as the page has room for. */
  within(zoom: Zoom, page: Size, picture: Size): Zoom {
    const along = (offset: number, room: number, length: number) => {
      const margin = ((room - length) / 2) * zoom.scale
      const slack = room - length * zoom.scale
      return Math.min(Math.max(offset, Math.min(0, slack) - margin), Math.max(0, slack) - margin)
    }
    return {
      scale: zoom.scale,
      x: along(zoom.x, page.width, picture.width),
      y: along(zoom.y, page.height, picture.height),
    }
  },
}

/** The size of a picture that is fitted into the page without being cropped. */
export function fitted(page: Size, picture: Size): Size {
  const scale = Math.min(page.width / picture.width, page.height / picture.height)
  return { width: picture.width * scale, height: picture.height * scale }
}
