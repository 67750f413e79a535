import { reducedMotion } from '../platform/motion-preference'

const fullDuration = 500
const easing = 'cubic-bezier(0.32, 0.72, 0, 1)'
/** How far the page below moves aside, in parts of its width. */
const parallax = 1 / 3

/** Moves a page over the one below it. Progress 0: the page is out of sight; 1: it covers the other. */
export class PageSlide {
  /** A page that nothing has moved yet covers the other. */
  private from = 1
  private to = 1
  private running: Animation[] = []

  constructor(
    private readonly upper: HTMLElement,
    private readonly lower: HTMLElement | null,
    /** 1 when the page enters from the right, -1 from the left. */
    private readonly side: 1 | -1,
  ) {}

  get progress(): number {
    const done = this.running[0]?.effect?.getComputedTiming().progress ?? 1
    return this.from + (this.to - this.from) * done
  }

  /** Holds both pages where a finger has them. */
  hold(progress: number): void {
    this.stop()
    this.from = this.to = progress
    this.upper.style.transform = this.upperAt(progress)
    if (this.lower) this.lower.style.transform = this.lowerAt(progress)
  }

  /** Returns false when another movement took over. */
  async run(target: 0 | 1): Promise<boolean> {
    const start = this.progress
    this.stop()
    this.from = start
    this.to = target
    const duration = reducedMotion.peek() ? 0 : Math.max(120, fullDuration * Math.abs(target - start))
    const timing: KeyframeAnimationOptions = { duration, easing, fill: 'both' }
    const moves: [HTMLElement, (progress: number) => string][] = [[this.upper, this.upperAt]]
    if (this.lower) moves.push([this.lower, this.lowerAt])
    this.running = moves.map(([element, at]) =>
      element.animate([{ transform: at(start) }, { transform: at(target) }], timing),
    )
    const mine = this.running
    const finished = await Promise.all(mine.map((animation) => animation.finished)).then(
      () => true,
      () => false,
    )
    if (!finished || this.running !== mine) return false
    // At rest neither page carries a transform: it would make fixed children scroll with it.
    if (target === 1) this.clear()
    return true
  }

  clear(): void {
    this.stop()
    this.from = this.to = 1
    this.upper.style.transform = ''
    if (this.lower) this.lower.style.transform = ''
  }

  private stop(): void {
    for (const animation of this.running.splice(0)) animation.cancel()
    this.running = []
  }

  private upperAt = (progress: number) => `translateX(${this.side * (1 - progress) * 100}%)`
  private lowerAt = (progress: number) => `translateX(${-this.side * progress * parallax * 100}%)`
}
