import { commandBrowser } from './test-browser'

export interface TouchPoint {
  readonly x: number
  readonly y: number
  /** Milliseconds since the point before. */
  readonly after?: number
  /** Done while the finger rests there: it has a clock of its own, and tests don't wait. */
  readonly meanwhile?: () => void
}

/** For browser tests: a finger that goes down at the first point, through the others, and up after a rest. */
export async function playTouch(points: readonly TouchPoint[], rest = 0): Promise<void> {
  // The page under test stands in a frame, which may be drawn smaller.
  const frame = window.frameElement!.getBoundingClientRect()
  const scale = frame.width / innerWidth
  let time = Date.now()
  const send = (type: string, touchPoints: object[]) =>
    commandBrowser('Input.dispatchTouchEvent', { type, touchPoints, timestamp: time / 1000 })

  for (const [index, { x, y, after = 16, meanwhile }] of points.entries()) {
    time += after
    await send(index === 0 ? 'touchStart' : 'touchMove', [{ x: frame.left + x * scale, y: frame.top + y * scale }])
    meanwhile?.()
  }
  time += rest
  await send('touchEnd', [])
}
