import { batch, type ReadonlySignal, signal } from '@preact/signals'
import { claimFrames, nextFrame } from '../../../platform/spare-frames'
import type { PageStrip } from './page-strip'

/** Slower fingers, in pages a second, leave the turn to where they let go. */
const flickSpeed = 0.15

/** How long after its last move a finger is taken to go on, in milliseconds. */
const fingerRest = 100

/** Where the pages of a pager are shown. */
export interface ReaderPagerStage {
  readonly strip: PageStrip
  pageCount(): number
  /** Another page comes into view, by a finger or because the pager was told to turn. */
  onTurn(index: number): void
}

/**
 * Which page of a reader is in view, and how it gets there. Belongs to whoever shows the reader, who may tell it where to
 * go before anything is on the screen.
 */
export class ReaderPager {
  private readonly indexSignal = signal(0)
  private readonly movingSignal = signal(false)
  /**
   * The index of the page at place 0 of the strip. A page stays where it lies when others are put in front of it, so that
   * neither a finger nor a turn is disturbed.
   */
  private origin = 0
  private stage: ReaderPagerStage | null = null
  private isHeld = false
  private isFar = false
  private cameBack = false

  /** The page in view; during a turn already the one that it leads to. */
  get index(): ReadonlySignal<number> {
    return this.indexSignal
  }

  get isMoving(): ReadonlySignal<boolean> {
    return this.movingSignal
  }

  /** Whether the last turn led to a page before the one that was in view. */
  get hasTurnedBack(): boolean {
    return this.cameBack
  }

  /** Where the page in view lies on the strip. */
  get place(): number {
    return this.indexSignal.peek() - this.origin
  }

  indexAt = (place: number): number => place + this.origin

  /** What is seen at this moment: between two whole numbers while pages move. */
  get seenIndex(): number {
    return this.stage ? this.indexAt(this.stage.strip.place) : this.indexSignal.peek()
  }

  /** Returns a function that leaves the stage. */
  enter(stage: ReaderPagerStage): () => void {
    this.stage = stage
    stage.strip.hold(this.place)
    return () => {
      this.stage = null
      this.rest()
    }
  }

  /** So many pages came before those that were there; less than none if some went. The page in view stays the same. */
  renumber(added: number) {
    this.origin += added
    this.indexSignal.value = this.indexSignal.peek() + added
  }

  /** Ends when no finger holds the pages and none turns: the time to put others in their place. */
  readonly settled = async (): Promise<void> => {
    while (this.movingSignal.peek()) {
      await new Promise<void>((resolve) => {
        const stop = this.movingSignal.subscribe((isMoving) => {
          if (isMoving) return
          resolve()
          queueMicrotask(() => stop())
        })
      })
      // The frame in which pages come to rest has its own work, and has only begun when their motion ends.
      await nextFrame()
      await nextFrame()
    }
  }

  /** Shows another page at once. Not reported as a turn. */
  jumpTo(index: number) {
    this.renumber(index - this.indexSignal.peek())
    if (!this.movingSignal.peek()) return
    this.stage?.strip.hold(this.place)
    this.rest()
  }

  /** Lets the reader see how a page comes, from before or behind. A distant one comes as if it were next. */
  async turnTo(index: number) {
    const steps = index - this.indexSignal.peek()
    this.isFar = Math.abs(steps) > 1
    if (this.isFar) this.origin += steps - Math.sign(steps)
    await this.go(index)
  }

  /** A finger takes hold of the pages, also while they move. */
  grab(): boolean {
    if (!this.stage || this.isFar) return false
    const { strip } = this.stage
    strip.hold(strip.place)
    this.isHeld = true
    this.movingSignal.value = true
    return true
  }

  /** Returns how much further than the first or last page the finger wanted to go, in pages. */
  drag(pages: number): number {
    if (!this.stage || !this.isHeld) return 0
    const { strip } = this.stage
    claimFrames(fingerRest)
    const wanted = strip.place + pages
    const place = this.within(wanted)
    strip.hold(place)
    return wanted - place
  }

  release(speed: number) {
    if (!this.stage || !this.isHeld) return
    const { place } = this.stage.strip
    const isFlick = Math.abs(speed) >= flickSpeed
    const next = !isFlick ? Math.round(place) : speed > 0 ? Math.floor(place) + 1 : Math.ceil(place) - 1
    void this.go(this.indexAt(this.within(next)), speed)
  }

  private async go(index: number, speed?: number) {
    const former = this.indexSignal.peek()
    this.cameBack = index < former
    this.isHeld = false
    // Others hear of the new page only after its owner, who may know that it isn't the one the reader wants.
    const settled = batch(() => {
      this.indexSignal.value = index
      if (!this.stage) return false
      this.movingSignal.value = true
      const motion = this.stage.strip.settle(this.place, speed)
      if (index !== former) this.stage.onTurn(index)
      return motion
    })
    if (await settled) this.rest()
  }

  private rest() {
    this.isHeld = false
    this.isFar = false
    this.movingSignal.value = false
  }

  private within(place: number): number {
    const first = -this.origin
    return Math.min(Math.max(place, first), first + this.stage!.pageCount() - 1)
  }
}
