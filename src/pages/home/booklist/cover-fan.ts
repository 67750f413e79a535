import { reducedMotion } from '../../../platform/motion-preference'
import { VarnelTypographyState } from '../../../ui/type/typography-state'

const scales = [1, 0.8, 0.64, 0.5]
const opacities = [1, 1, 0.55, 0.55]
/** Between two neighbours, in widths of a cover. */
const spread = 0.83
const settleTime = 250
const flick = 300

/** A value between the entries of a table; behind its end the last one holds. */
function between(table: readonly number[], at: number): number {
  const index = Math.min(Math.floor(at), table.length - 1)
  const [from, to] = [table[index]!, table[Math.min(index + 1, table.length - 1)]!]
  return from + (to - from) * Math.min(at - index, 1)
}

const remainder = (value: number, count: number) => ((value % count) + count) % count

/** Where a cover stands, counted from the front one, and how much of it shows while it changes from one end to the other. */
export function placeInFan(index: number, position: number, count: number) {
  const first = -Math.trunc((count - 1) / 2) - 0.5
  const offset = remainder(index - position - first, count) + first
  const edge = Math.min(Math.max(Math.min(offset - first, first + count - offset) / 0.5, 0), 1)
  return { offset, edge }
}

/** Covers in a row that has no ends, the front one largest. Moves them without laying anything out. */
export class CoverFan {
  /** Counted in covers, and never turned back: after many rounds it is far above their number. */
  private position = 0
  /** Where a finger took hold of the covers. */
  private heldAt: number | null = null
  private frame = 0
  /** Also told at the beginning: a newer answer with other books starts a new fan. */
  private front: number | null = null

  constructor(
    private readonly stage: HTMLElement,
    private readonly count: number,
    private readonly onFront: (index: number) => void,
  ) {
    this.show()
  }

  hold(): void {
    cancelAnimationFrame(this.frame)
    this.heldAt = this.position
  }

  /** The covers behind the front one lie to the left where the interface runs from right to left. */
  private get side(): 1 | -1 {
    return VarnelTypographyState.locale.peek().direction === 'rtl' ? -1 : 1
  }

  drag(across: number): void {
    const covers = this.covers()
    const width = covers[0]?.offsetWidth ?? 0
    if (width > 0 && this.heldAt !== null) this.position = this.heldAt - (this.side * across) / (width * spread)
    this.show()
  }

  release(speed: number): void {
    this.heldAt = null
    const on = speed * this.side
    this.settle(
      on < -flick ? Math.ceil(this.position) : on > flick ? Math.floor(this.position) : Math.round(this.position),
    )
  }

  /** How many covers away from the front one. */
  stepsTo = (index: number): number => Math.round(placeInFan(index, this.position, this.count).offset)

  goOnBy(steps: number): void {
    if (this.heldAt === null) this.settle(Math.round(this.position) + steps)
  }

  close = (): void => cancelAnimationFrame(this.frame)

  private settle(target: number): void {
    cancelAnimationFrame(this.frame)
    const from = this.position
    const start = performance.now()
    const step = () => {
      const share = reducedMotion.peek() ? 1 : Math.min(1, (performance.now() - start) / settleTime)
      this.position = from + (target - from) * (1 - (1 - share) ** 3)
      this.show()
      if (share < 1) this.frame = requestAnimationFrame(step)
    }
    step()
  }

  private covers = () => [...this.stage.querySelectorAll<HTMLElement>('[data-cover]')]

  private show(): void {
    for (const [index, cover] of this.covers().entries()) {
      const { offset, edge } = placeInFan(index, this.position, this.count)
      const away = Math.abs(offset)
      cover.style.transform = `translateX(${this.side * offset * spread * 100}%) scale(${between(scales, away)})`
      cover.style.opacity = String(between(opacities, away) * edge)
      cover.style.zIndex = String(100 - Math.round(away * 10))
      cover.style.setProperty('--shade', String(0.22 * Math.min(away, 1)))
    }
    const front = remainder(Math.round(this.position), this.count)
    if (front === this.front) return
    this.front = front
    this.onFront(front)
  }
}
