import { type ReadonlySignal, signal } from '@preact/signals'
import type { PersonalLibraryUnit } from '../../../api/own-books/library-unit'
import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import type { Kept } from '../../../core/latest'
import { find } from '../../../core/registry'
import type { ReaderTexts } from '../open-book'
import { type OwnChapter, ownChapterOf } from './own-chapter'

/** The text that an own book is read in: as it was imported, or a translation. */
export interface OwnEdition {
  readonly view: 'source' | 'translated'
  /** Of the translation. */
  readonly locale: string | null
}

export const original: OwnEdition = { view: 'source', locale: null }

interface Coming {
  readonly edition: OwnEdition
  readonly answer: Promise<OwnChapter>
}

/** Where the units of one open book come from: the device or the server, in the edition that is read. */
export class OwnTexts implements ReaderTexts<OwnChapter> {
  private readonly units = find(personalLibrarySession).units
  private readonly chosen = signal(original)
  private readonly coming = new Map<string, Coming>()

  constructor(
    private readonly bookId: string,
    private readonly sourceLocale: () => string | null,
  ) {}

  get edition(): ReadonlySignal<OwnEdition> {
    return this.chosen
  }

  setEdition(edition: OwnEdition): void {
    this.chosen.value = edition
  }

  kept = async (unitId: string): Promise<Kept<OwnChapter> | null> => {
    const unit = await this.units.keptUnit(this.bookId, unitId, this.chosen.peek())
    return unit && { value: this.read(unit), savedAt: new Date(), isFresh: true }
  }

  /** The unit from the server; who asks again while it is on its way waits for the same answer. */
  fetch(unitId: string): Promise<OwnChapter> {
    const edition = this.chosen.peek()
    const coming = this.coming.get(unitId)
    if (coming?.edition === edition) return coming.answer
    const answer = this.units.loadUnit(this.bookId, unitId, { ...edition, fresh: true }).then(this.read)
    this.coming.set(unitId, { edition, answer })
    const forget = () => {
      if (this.coming.get(unitId)?.answer === answer) this.coming.delete(unitId)
    }
    answer.then(forget, forget)
    return answer
  }

  /** An imported text stays as it is; whoever finds that it doesn't asks anew. */
  isFresh = (): boolean => true

  forget(): void {
    this.coming.clear()
  }

  private readonly read = (unit: PersonalLibraryUnit) => ownChapterOf(unit, this.sourceLocale())
}
