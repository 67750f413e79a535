import { batch, type ReadonlySignal, signal } from '@preact/signals'
import type { ReaderScrollPlace } from '../engine/body/scroll-place'
import type { ReaderScrollJump } from '../engine/body/scroll-slot'
import type { ReaderSequenceLocation } from '../engine/values/chapter-sequence'
import { ReaderPageAnchor } from '../engine/values/page-anchor'
import type { ReaderText } from '../engine/values/reader-text'
import { ReaderTextPage } from '../engine/values/text-page'
import type { ReaderKnownSpot, ReaderPlace, ReaderPosition } from './reader-place'

type Chapter = ReaderText

interface Kept {
  readonly place: ReaderPlace
  /** Its page is there. Until then nobody can say where the reader is. */
  readonly isThere: boolean
}

const chapterStart: ReaderScrollPlace = { paragraphIndex: 0, charStart: 0 }

/**
 * The words that a reader was brought to, or wants to be brought to. They are kept through every new layout, and forgotten
 * when the reader moves: from then on, the page or the scroll in view tells.
 */
export class ReaderStanding {
  private readonly kept = signal<Kept | null>(null)
  private readonly scrolledTo = signal<ReaderScrollPlace | null>(null)
  /** Where a scroll was last. */
  private restingAt: ReaderScrollPlace | null = null
  private readonly jump = signal<ReaderScrollJump | null>(null)
  private lastToken = 0

  /** Tells a chapter that is read as a scroll where to go. */
  get scrollJump(): ReadonlySignal<ReaderScrollJump | null> {
    return this.jump
  }

  get place(): ReaderPlace | null {
    return this.kept.value?.place ?? null
  }

  want(place: ReaderPlace): void {
    batch(() => {
      this.kept.value = { place, isThere: false }
      this.scrolledTo.value = this.restingAt = null
    })
  }

  /** The page of the kept place is there, or there anew. */
  arrive(spot: ReaderKnownSpot, isScroll: boolean): void {
    const { place } = this.kept.peek() ?? {}
    if (!place) return
    this.restingAt = null
    this.kept.value = place.isTurnedTo ? null : { place: { ...place, spot }, isThere: true }
    if (isScroll) this.requestJump(place.chapterId, spot)
  }

  /** Keeps the present words, before the pages go that they were known by. */
  hold(position: ReaderPosition | null): void {
    if (this.kept.peek() || !position) return
    const { chapterId, anchor } = position
    this.kept.value = { place: { chapterId, spot: this.scrolledTo.peek() ?? anchor }, isThere: true }
  }

  /** The reader has turned to a page of a chapter. */
  move(chapterId: string | undefined): void {
    batch(() => {
      this.kept.value = this.scrolledTo.value = this.restingAt = null
      if (this.jump.peek()?.chapterId !== chapterId) this.jump.value = null
    })
  }

  /**
   * A scroll tells where it is, often long after it was told to go there. Returns whether the reader has moved it: only what
   * differs from where it came to rest was their doing.
   */
  scroll(place: ReaderScrollPlace): boolean {
    if (this.kept.peek()?.isThere === false) return false
    const before = this.restingAt ?? place
    this.restingAt = place
    // Only the scroll knows which words a chapter's last screen begins with.
    if (this.jump.peek()?.toEnd && !this.scrolledTo.peek()) this.scrolledTo.value = place
    if (ReaderPageAnchor.isSame(before, place)) return false
    batch(() => {
      this.kept.value = null
      this.scrolledTo.value = place
    })
    return true
  }

  /** None while the page that the reader wants isn't there. */
  positionOn(location: ReaderSequenceLocation<Chapter> | null): ReaderPosition | null {
    const { place, isThere = true } = this.kept.value ?? {}
    if (!location || !isThere) return null
    const exact = typeof place?.spot === 'object' ? place.spot : this.scrolledTo.value
    const anchor = exact ?? (location.page && ReaderTextPage.anchor(location.page)) ?? chapterStart
    const { paragraphIndex, charStart } = anchor
    return {
      chapterId: location.slice.chapterId,
      anchor: { paragraphIndex, charStart },
      isFinished: place?.isFinished ?? false,
    }
  }

  requestJump(chapterId: string, spot: ReaderKnownSpot): void {
    const anchor = typeof spot === 'string' ? chapterStart : spot
    this.jump.value = { chapterId, anchor, toEnd: spot === 'end', token: ++this.lastToken }
  }

  /** Returns a function that takes it back. */
  clear(): () => void {
    const kept = this.kept.peek()
    this.move(undefined)
    return () => {
      this.kept.value = kept
    }
  }
}
