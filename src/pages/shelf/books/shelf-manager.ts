import { computed, signal } from '@preact/signals'
import { personalLibrarySession } from '../../../common/own-books/personal-library-session'
import { bookshelfSession } from '../../../common/shelf/bookshelf-session'
import { find } from '../../../core/registry'
import { backendMessageOr } from '../../../net/backend-api-error'
import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { textNow } from '../../../text/use-text'
import { canRemove, type ShelfBooks } from './shelf-books'

/** Choosing books on the shelf, and taking them off together. */
export class ShelfManager {
  private readonly session = find(bookshelfSession)
  private readonly library = find(personalLibrarySession)
  private readonly chosenKeys = signal<ReadonlySet<string>>(new Set())
  readonly isOn = signal(false)
  readonly isRemoving = signal(false)

  constructor(private readonly books: ShelfBooks) {}

  readonly canStart = computed(() => this.books.entries.value.some(canRemove))
  /** What is chosen and still there. */
  readonly chosen = computed(() => this.books.entries.value.filter(({ key }) => this.chosenKeys.value.has(key)))

  isChosen = (key: string): boolean => this.chosenKeys.value.has(key)

  toggle = (key: string): void => {
    if (!this.books.entries.peek().some((entry) => entry.key === key && canRemove(entry))) return
    const keys = new Set(this.chosenKeys.peek())
    if (!keys.delete(key)) keys.add(key)
    this.chosenKeys.value = keys
  }

  start = (): void => {
    this.isOn.value = true
  }

  leave = (): void => {
    this.isOn.value = false
    this.chosenKeys.value = new Set()
  }

  /** Null when all are gone, else why some books stayed. They are chosen still, for another try. */
  remove = async (): Promise<string | null> => {
    const { actionFailed } = textNow(PersonalLibraryText)
    const chosen = this.chosen.peek()
    const [works, own] = [chosen.filter((entry) => !entry.own), chosen.filter((entry) => entry.own)]
    let trouble: string | null = null
    this.isRemoving.value = true
    for (const { id } of own) {
      const failure = await this.library.deleteBook(id)
      if (failure) trouble ??= backendMessageOr(failure, actionFailed)
    }
    const areGone = works.length === 0 || (await this.session.removeAll(works.map(({ id }) => id)))
    this.isRemoving.value = false
    if (!areGone) trouble ??= actionFailed
    if (trouble === null) this.leave()
    return trouble
  }
}
