import { signal } from '@preact/signals'
import { AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import { service } from '../../core/registry'

/**
 * Keeps the comment counts of works right between answers of the server: what the reader wrote or deleted since the last
 * one is added to it everywhere.
 */
export class WorkCommentCountSession {
  private readonly deltas = signal<ReadonlyMap<string, number>>(new Map())

  constructor() {
    const order = AccountResetOrder.workCommentCountSession
    registerAccountReset({ order, name: 'workCommentCounts', reset: () => this.reset() })
  }

  countFor = (workId: string, serverCount: number): number =>
    Math.max(0, serverCount + (this.deltas.value.get(workId) ?? 0))

  increment = (workId: string): void => this.add(workId, 1)
  decrement = (workId: string): void => this.add(workId, -1)

  /** The server's new count has these changes in it. */
  clearFor(workIds: readonly string[]): void {
    const deltas = this.deltas.peek()
    if (!workIds.some((id) => deltas.has(id))) return
    this.deltas.value = new Map([...deltas].filter(([id]) => !workIds.includes(id)))
  }

  private reset(): void {
    this.deltas.value = new Map()
  }

  private add(workId: string, change: number): void {
    if (workId === '') return
    const deltas = this.deltas.peek()
    this.deltas.value = new Map(deltas).set(workId, (deltas.get(workId) ?? 0) + change)
  }
}

export const workCommentCountSession = service('WorkCommentCountSession', () => new WorkCommentCountSession())
