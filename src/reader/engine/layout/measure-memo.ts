import { VarnelWebDeferredFonts } from '../../../ui/type/deferred-fonts'

/** Remembers what was measured, until letters arrive that may have taken other room in their stand-in. */
export class MeasureMemo<T> {
  private readonly values = new Map<string, T>()
  private stage = 0

  constructor(private readonly size: number) {}

  get(key: string): T | undefined {
    const { stage } = VarnelWebDeferredFonts
    if (stage !== this.stage) this.values.clear()
    this.stage = stage
    return this.values.get(key)
  }

  set(key: string, value: T) {
    if (this.values.size >= this.size) this.values.clear()
    this.values.set(key, value)
  }
}
