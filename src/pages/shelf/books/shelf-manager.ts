import { computed, signal } from '@preact/signals'
import { bookshelfSession } from '../../../common/shelf/bookshelf-session'
import { find } from '../../../core/registry'
import type { ShelfBooks } from './shelf-books'

/** Choosing books on the shelf, and taking them off together. */
export class ShelfManager {
  private readonly session = find(bookshelfSession)
  private readonly chosenKeys = signal<ReadonlySet<string>>(new Set())
  readonly isOn = signal(false)
  readonly isRemoving = signal(false)

  constructor(private readonly books: ShelfBooks) {}

  readonly canStart = computed(() => this.books.entries.value.length > 0)
  /** What is chosen and still there. */
  readonly chosen = computed(() => this.books.entries.value.filter(({ key }) => this.chosenKeys.value.has(key)))

  isChosen = (key: string): boolean => this.chosenKeys.value.has(key)

  toggle = (key: string): void => {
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

  /** False when some books stayed. They are chosen still, for another try. */
  remove = async (): Promise<boolean> => {
    this.isRemoving.value = true
    const areGone = await this.session.removeAll(this.chosen.peek().map(({ id }) => id))
    this.isRemoving.value = false
    if (areGone) this.leave()
    return areGone
  }
}
