import { signal } from '@preact/signals'

/** A set that is followed like a signal: whoever asks for a member hears when that changes. */
export class SignalSet<T> {
  private readonly members = signal<ReadonlySet<T>>(new Set())

  has = (member: T): boolean => this.members.value.has(member)

  get all(): readonly T[] {
    return [...this.members.value]
  }

  add(member: T): void {
    this.members.value = new Set(this.members.peek()).add(member)
  }

  delete(member: T): void {
    this.members.value = new Set([...this.members.peek()].filter((other) => other !== member))
  }

  clear(): void {
    this.members.value = new Set()
  }

  toggle(member: T): void {
    if (this.members.peek().has(member)) this.delete(member)
    else this.add(member)
  }
}
