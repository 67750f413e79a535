import { VarnelWebDeferredFonts } from '../../../ui/type/deferred-fonts'

/** Remembers what was measured, until letters arrive that may have taken other room in their stand-in. */
export class MeasureMemo<T> {
  private readonly values = new Map<string, T>()
  private arrivals = 0

  constructor(private readonly size: number) {}

  get(key: string): T | undefined {
    const arrivals = VarnelWebDeferredFonts.arrivals.peek()
    if (arrivals !== this.arrivals) this.values.clear()
    this.arrivals = arrivals
    return this.values.get(key)
  }

  set(key: string, value: T) {
    if (this.values.size >= this.size) this.values.clear()
    this.values.set(key, value)
  }
}
