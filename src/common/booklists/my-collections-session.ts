import { type ReadonlySignal, signal } from '@preact/signals'
import { AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import { service } from '../../core/registry'

/** What became of the reader's own booklists since lists of them were loaded. Lives as long as the app. */
export class MyCollectionsSession {
  private readonly deletedIds = signal<ReadonlySet<string>>(new Set())
  private readonly changes = signal(0)

  constructor() {
    const order = AccountResetOrder.myCollectionsSession
    registerAccountReset({ order, name: 'myCollections', reset: () => this.reset() })
  }

  /** Rises when the reader has made or deleted a booklist: lists of their own then load again. */
  get revision(): ReadonlySignal<number> {
    return this.changes
  }

  markCreated = (): void => {
    this.changes.value++
  }

  markDeleted = (collectionId: string): void => {
    if (collectionId === '' || this.deletedIds.peek().has(collectionId)) return
    this.deletedIds.value = new Set(this.deletedIds.peek()).add(collectionId)
    this.changes.value++
  }

  /** What is left of a list that may have been loaded before. */
  withoutDeleted<T extends { readonly collectionId: string }>(collections: readonly T[]): readonly T[] {
    const deleted = this.deletedIds.value
    const isLeft = ({ collectionId }: T) => !deleted.has(collectionId)
    return collections.every(isLeft) ? collections : collections.filter(isLeft)
  }

  private reset(): void {
    if (this.deletedIds.peek().size === 0) return
    this.deletedIds.value = new Set()
    this.changes.value++
  }
}

export const myCollectionsSession = service('MyCollectionsSession', () => new MyCollectionsSession())
