import type { Box, OnboardingTrack } from '../../common/scene/onboarding-track'
import type { ScreenInsets } from '../../platform/screen'

interface Size {
  readonly width: number
  readonly height: number
}

/** How far the film is moved to the left and up, in pixels of the screen. */
interface Offset {
  readonly x: number
  readonly y: number
}

/** The least room around what must be seen, in pixels. */
const room = 12

/** How much larger than in its own pixels the film is drawn, so that it covers the screen. */
export const coverScale = (film: Size, view: Size): number =>
  Math.max(view.width / film.width, view.height / film.height)

/**
 * Where the film lies when it has come to rest: the phone's face in view, and where there is room the right page too. It
 * always covers the screen.
 */
export function restingOffset(track: OnboardingTrack, view: Size, insets: ScreenInsets): Offset {
  const scale = coverScale(track, view)
  const face = track.bounds('screen')
  if (!face) return { x: 0, y: 0 }
  const page = seenOf([track.bounds('pageR')], track)
  const wanted = page ? around(face, page) : face
  const along = (size: 'width' | 'height', start: 'left' | 'top', end: 'right' | 'bottom', usual: number) => {
    const spare = track[size] * scale - view[size]
    if (spare < 0.5) return spare * usual
    let offset = spare * usual
    // The face comes after the page, and its end after its start: whoever comes later wins.
    for (const box of [wanted, face]) {
      offset = Math.min(offset, box[start] * scale - insets[start] - room)
      offset = Math.max(offset, box[end] * scale - view[size] + insets[end] + room)
    }
    return Math.min(spare, Math.max(0, offset))
  }
  return { x: along('width', 'left', 'right', 0.5), y: along('height', 'top', 'bottom', 0) }
}

const around = (one: Box, other: Box): Box => ({
  left: Math.min(one.left, other.left),
  top: Math.min(one.top, other.top),
  right: Math.max(one.right, other.right),
  bottom: Math.max(one.bottom, other.bottom),
})

/** The box around what a film shows of some others; null when they all lie outside. */
export function seenOf(boxes: readonly (Box | null)[], { width, height }: Size): Box | null {
  const seen = boxes.flatMap((box): readonly Box[] => {
    if (!box) return []
    const [left, top] = [Math.max(0, box.left), Math.max(0, box.top)]
    const [right, bottom] = [Math.min(width, box.right), Math.min(height, box.bottom)]
    return left < right && top < bottom ? [{ left, top, right, bottom }] : []
  })
  return seen.length > 0 ? seen.reduce(around) : null
}
