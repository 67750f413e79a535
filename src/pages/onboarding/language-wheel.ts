import { type ReadonlySignal, signal } from '@preact/signals'

interface Turn {
  readonly from: number
  readonly to: number
  /** In seconds. */
  readonly duration: number
  readonly time: number
}

/** A finger on the wheel: where it is, when it was there, in seconds, and how far it has been from where it began. */
interface Grip {
  readonly startY: number
  readonly startTime: number
  readonly y: number
  readonly time: number
  readonly travel: number
}

/** How far a finger moves for one row, in pixels. */
const rowTravel = 46
/** Of a move past either end, this much is seen. */
const give = 0.35
const snapTime = 0.32
/** Rows a second. */
const [slowest, fastest] = [1.5, 24]

export const easeInOut = (t: number) => (t < 0.5 ? 4 * t ** 3 : 1 - (2 - 2 * t) ** 3 / 2)
const within = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value))

/** A wheel of rows that can be held, thrown and turned. `position` is the row in its middle, also between two. */
export class LanguageWheel {
  private readonly middle = signal(0)
  private turn: Turn | null = null
  private grip: Grip | null = null
  private velocity = 0
  position = 0

  constructor(private readonly count: number) {}

  /** The row nearest to the middle. */
  get selected(): ReadonlySignal<number> {
    return this.middle
  }

  get isStill(): boolean {
    return !this.turn && !this.grip && this.velocity === 0
  }

  jumpTo(row: number): void {
    this.turn = null
    this.velocity = 0
    this.position = row
    this.middle.value = row
  }

  /** Ends its motion where that leads to. */
  settle(): void {
    this.jumpTo(this.turn?.to ?? this.nearest(this.position))
  }

  /** Turns to the row nearest to a position. */
  turnTo(position: number, duration = snapTime): void {
    this.velocity = 0
    this.turn = { from: this.position, to: this.nearest(position), duration, time: 0 }
  }

  grab(y: number, time: number): void {
    this.turn = null
    this.velocity = 0
    this.grip = { startY: y, startTime: time, y, time, travel: 0 }
  }

  drag(y: number, time: number): void {
    const { grip } = this
    if (!grip) return
    const rows = (grip.y - y) / rowTravel
    this.velocity += (rows / Math.max(0.001, time - grip.time) - this.velocity) * 0.4
    this.position = this.held(this.position + rows)
    this.grip = { ...grip, y, time, travel: Math.max(grip.travel, Math.abs(y - grip.startY)) }
  }

  /** The wheel is thrown, or settles. True for a tap, of which the caller makes something. */
  release(time: number): boolean {
    const { grip } = this
    this.grip = null
    if (!grip) return false
    const isTap = grip.travel < 8 && time - grip.startTime < 0.35
    if (isTap || time - grip.time > 0.08) this.turnTo(this.position)
    else this.velocity = within(this.velocity, -fastest, fastest)
    return isTap
  }

  /** Moves on by some seconds. */
  advance(seconds: number): void {
    if (this.turn) this.followTurn(this.turn, seconds)
    else if (!this.grip && this.velocity !== 0) this.coast(seconds)
    this.middle.value = this.nearest(this.position)
  }

  nearest(position: number): number {
    return within(Math.round(position), 0, this.count - 1)
  }

  private followTurn(turn: Turn, seconds: number): void {
    const time = Math.min(turn.duration, turn.time + seconds)
    const isOver = time === turn.duration
    this.position = isOver ? turn.to : turn.from + (turn.to - turn.from) * easeInOut(time / turn.duration)
    this.turn = isOver ? null : { ...turn, time }
  }

  private coast(seconds: number): void {
    this.position += this.velocity * seconds
    this.velocity *= Math.exp(-5 * seconds)
    const isOut = this.position < -0.4 || this.position > this.count - 0.6
    if (isOut || Math.abs(this.velocity) < slowest) this.turnTo(this.position)
  }

  private held(position: number): number {
    const last = this.count - 1
    if (position < 0) return position * give
    return position > last ? last + (position - last) * give : position
  }
}
