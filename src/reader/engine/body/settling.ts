/** How firmly a page is drawn to its place, per second: a turn that a tap began takes about a quarter of a second. */
const pull = 26
/** In parts of a page: what is missing then nobody sees. */
const unseen = 0.002
const frame = 1 / 60

/** The way of a page that was let go, by the seconds since. Places count in pages, speeds in pages a second. */
export interface Settling {
  readonly seconds: number
  placeAt(seconds: number): number
  speedAt(seconds: number): number
}

/** Slows down towards a place, from any place and speed, and never swings past it. */
export function settling(from: number, to: number, speed: number): Settling {
  const away = from - to
  const fastest = pull * Math.abs(away)
  const start = speed * away < 0 ? Math.min(Math.max(speed, -fastest), fastest) : speed
  const push = start + pull * away
  const distanceAt = (seconds: number) => (away + push * seconds) * Math.exp(-pull * seconds)
  let seconds = 0
  while (Math.abs(distanceAt(seconds)) > unseen) seconds += frame
  return {
    seconds,
    placeAt: (at) => (at >= seconds ? to : to + distanceAt(at)),
    speedAt: (at) => (at >= seconds ? 0 : (start - pull * push * at) * Math.exp(-pull * at)),
  }
}
