import { batch, signal } from '@preact/signals'
import { AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import { service } from '../../core/registry'

/**
 * Keeps the comment counts of works right on every page: the newest that the server has told on any of them, and what the
 * reader wrote or deleted since.
 */
export class WorkCommentCountSession {
  private readonly told = signal<ReadonlyMap<string, number>>(new Map())
  private readonly deltas = signal<ReadonlyMap<string, number>>(new Map())

  constructor() {
    const order = AccountResetOrder.workCommentCountSession
    registerAccountReset({ order, name: 'workCommentCounts', reset: () => this.reset() })
  }

  /** The page hands in what its own answer says, which counts as long as nothing newer is known. */
  countFor = (workId: string, known: number): number =>
    Math.max(0, (this.told.value.get(workId) ?? known) + (this.deltas.value.get(workId) ?? 0))

  increment = (workId: string): void => this.add(workId, 1)
  decrement = (workId: string): void => this.add(workId, -1)

  /** To be called with every answer that has just come from the server: its counts know of all that. */
  learn(works: readonly { readonly workId: string; readonly commentCount: number }[]): void {
    const told = new Map(this.told.peek())
    const deltas = new Map(this.deltas.peek())
    for (const { workId, commentCount } of works) {
      told.set(workId, commentCount)
      deltas.delete(workId)
    }
    batch(() => {
      this.told.value = told
      this.deltas.value = deltas
    })
  }

  private reset(): void {
    this.told.value = new Map()
    this.deltas.value = new Map()
  }

  private add(workId: string, change: number): void {
    if (workId === '') return
    const deltas = this.deltas.peek()
    this.deltas.value = new Map(deltas).set(workId, (deltas.get(workId) ?? 0) + change)
  }
}

export const workCommentCountSession = service('WorkCommentCountSession', () => new WorkCommentCountSession())
