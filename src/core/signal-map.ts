import { signal } from '@preact/signals'

/** A map that is followed like a signal: whoever asks for an entry hears when something changes. */
export class SignalMap<K, V> {
  private readonly entries = signal<ReadonlyMap<K, V>>(new Map())

  get = (key: K): V | undefined => this.entries.value.get(key)

  peek = (key: K): V | undefined => this.entries.peek().get(key)

  set(key: K, value: V): void {
    this.entries.value = new Map(this.entries.peek()).set(key, value)
  }

  delete(key: K): void {
    if (!this.entries.peek().has(key)) return
    this.entries.value = new Map([...this.entries.peek()].filter(([other]) => other !== key))
  }

  clear(): void {
    if (this.entries.peek().size > 0) this.entries.value = new Map()
  }
}
