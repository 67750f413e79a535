/*
 * Derives a reader's directory from the detail signal of an own book: the entries, their printed
 * numbers and the way from one unit to the next. The position index is built from the entry list,
 * so a position found there can be used to read that list. Units outside the directory are stepped
 * from through their own opened chapter.
 */
import { computed, type ReadonlySignal } from '@preact/signals'
import type { PersonalLibraryBookDetail } from '../../../api/own-books/library-book'
import type { ReaderContents, ReaderContentsEntry } from '../open-book'
import type { OwnChapter } from './own-chapter'

/** The units of an own book in their order. */
export class OwnContents implements ReaderContents {
  constructor(
    private readonly detail: ReadonlySignal<PersonalLibraryBookDetail | null>,
    private readonly openChapter: (unitId: string) => OwnChapter | null,
  ) {}

  readonly chapters: ReadonlySignal<readonly ReaderContentsEntry[]> = computed(() => {
    // Until the detail arrives this gives an empty list. An empty locale becomes null.
    const { units = [], book } = this.detail.value ?? {}
    return units.map(({ unitId, title }) => ({ chapterId: unitId, title, locale: book?.sourceLocale || null }))
  })

  private readonly positions = computed(
    () => new Map(this.chapters.value.map(({ chapterId }, position) => [chapterId, position])),
  )

  readonly displayNumbers: ReadonlySignal<ReadonlyMap<string, number>> = computed(
    () => new Map(this.detail.value?.units.map(({ unitId, unitNo }) => [unitId, unitNo])),
  )

  /**
   * Minus one marks an unlisted unit, which `neighbour` must tell from position 0.
   */
  positionOf = (unitId: string | null | undefined): number => this.positions.value.get(unitId ?? '') ?? -1

  next = (unitId: string | null | undefined) => this.neighbour(unitId, 1)

  previous = (unitId: string | null | undefined) => this.neighbour(unitId, -1)

  /** A unit that the directory doesn't list knows its neighbours itself. */
  private neighbour(unitId: string | null | undefined, step: 1 | -1): { readonly chapterId: string } | null {
    const position = this.positionOf(unitId)
    // At either end this reads past the list: with three units, stepping on from 2 reads index 3,
    // which is undefined and becomes null.
    if (position >= 0) return this.chapters.value[position + step] ?? null
    const { nextUnitId = null, previousUnitId = null } = this.openChapter(unitId ?? '')?.unit ?? {}
    const chapterId = step > 0 ? nextUnitId : previousUnitId
    return chapterId ? { chapterId } : null
  }
}
