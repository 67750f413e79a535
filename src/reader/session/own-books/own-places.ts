import type { PersonalLibraryReadingState } from '../../../api/own-books/library-book'
import type { PersonalLibraryPlace } from '../../../common/own-books/library-places'
import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import { find } from '../../../core/registry'
import { listenToLifecycle } from '../../../platform/app-lifecycle'
import { readerOffsetOf, readerShareOf } from '../reader-place'
import type { OwnBook } from './own-book'
import type { OwnOpening } from './own-opening'

/** Who turns pages quickly is saved where they stop. */
const restTime = 2000

/** Where the reader is, as their other devices are told; null while nobody can say. */
export function ownPlaceOf({ pages, directory, failure, edition }: OwnBook): PersonalLibraryPlace | null {
  const [position, chapter] = [pages.position.peek(), pages.chapter.peek()]
  if (!position || !chapter || failure.peek()) return null
  const { unit } = chapter
  const { view, locale } = edition.peek()
  // The original stands in for a translation that is still to come: its characters count nothing there.
  const isStandIn = view === 'translated' && unit.view !== 'translated'
  const offset = position.isFinished ? unit.body.length : readerOffsetOf(chapter, position.anchor)
  const index = directory.positionOf(unit.unitId)
  const read = index < 0 ? 0 : (index + readerShareOf(chapter, position)) / directory.chapters.peek().length
  return {
    unitId: unit.unitId,
    offset: isStandIn ? 0 : offset,
    progressRatio: Math.min(read, 1),
    viewMode: isStandIn ? view : unit.view,
    viewLocale: locale,
  }
}

type Spot = Pick<PersonalLibraryReadingState, 'unitId' | 'offset'>

export const isSameOwnPlace = (one: Spot | null, other: Spot | null): boolean =>
  one?.unitId === other?.unitId && one?.offset === other?.offset

/** Keeps where the reader is: on the device at once, and for their other devices. */
export class OwnPlaces {
  private readonly places = find(personalLibrarySession).places
  private timer: ReturnType<typeof setTimeout> | undefined
  /** Saved again, it would pass for newer than what was read elsewhere since. */
  private lastSaved = ''

  constructor(
    private readonly core: OwnBook,
    private readonly opening: OwnOpening,
  ) {
    core.watch(() => core.pages.position.value, this.saveSoon)
    core.watch(() => opening.isUnsure.value, this.saveSoon)
    core.watch(() => core.pages.position.value?.chapterId, this.flush)
    // An app that nobody sees may never come back.
    core.onClose(listenToLifecycle({ paused: this.saveLast }))
    core.onClose(this.saveLast)
  }

  private readonly saveSoon = () => {
    clearTimeout(this.timer)
    this.timer = setTimeout(this.flush, restTime)
  }

  private readonly flush = () => this.save()

  /** As the last thing that a reader does, it counts even against what another device may have read. */
  private readonly saveLast = () => this.save({ isLast: true })

  private save({ isLast = false } = {}) {
    clearTimeout(this.timer)
    const { isAtRest, isUnsure } = this.opening
    // Brought to another device's place, a reader may well go back to the one that was saved here.
    if (isAtRest.peek()) this.lastSaved = ''
    if (this.core.isLost.peek() || isAtRest.peek() || (isUnsure.peek() && !isLast)) return
    const place = ownPlaceOf(this.core)
    if (!place) return
    const { unitId, offset, viewMode, viewLocale } = place
    const key = [unitId, offset, viewMode, viewLocale].join('|')
    if (key === this.lastSaved) return
    this.lastSaved = key
    void this.places.saveReadingState(this.core.bookId, place)
    if (isLast) this.opening.settle()
  }
}
