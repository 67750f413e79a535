import { type ReadonlySignal, signal } from '@preact/signals'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { asFailure } from '../../platform/failure'
import { windowBrightness } from '../../platform/window-brightness'

const clamp = (brightness: number) => Math.min(Math.max(brightness, 0), 1)

/**
 * Readers can lie above each other: the uppermost decides how bright the screen is, and when it closes, the one below
 * has its own brightness again. The device is asked for one thing at a time, in the order in which it was wanted.
 */
export class BrightnessStack {
  /** What each open reader has set, the uppermost last; null for the device's own brightness. */
  private readonly owners: { readonly owner: object; brightness: number | null }[] = []
  private applied: number | null = null
  private tail: Promise<unknown> = Promise.resolve()

  constructor(private readonly screen = windowBrightness) {}

  /** Puts a reader on top. Returns how bright the screen is then; null where that can't be set. */
  open(owner: object, brightness: number | null): Promise<number | null> {
    return this.next(async () => {
      const entry = { owner, brightness: null as number | null }
      this.owners.push(entry)
      if ((await this.apply(brightness)) && brightness !== null) {
        entry.brightness = brightness
        return brightness
      }
      return this.system()
    })
  }

  /** Only the uppermost reader may; returns whether the screen has done it. */
  set(owner: object, brightness: number): Promise<boolean> {
    return this.next(async () => {
      const top = this.owners.at(-1)
      if (top?.owner !== owner || !(await this.apply(brightness))) return false
      top.brightness = brightness
      return true
    })
  }

  close(owner: object): Promise<void> {
    return this.next(async () => {
      const place = this.owners.findIndex((entry) => entry.owner === owner)
      if (place < 0) return
      const wasOnTop = place === this.owners.length - 1
      this.owners.splice(place, 1)
      if (wasOnTop) await this.apply(this.owners.at(-1)?.brightness ?? null)
    })
  }

  private next<T>(work: () => Promise<T>): Promise<T> {
    const result = this.tail.then(work)
    this.tail = result.catch(() => {})
    return result
  }

  private async apply(brightness: number | null): Promise<boolean> {
    if (brightness === this.applied) return true
    if (!this.screen) return false
    try {
      await (brightness === null ? this.screen.reset() : this.screen.set(brightness))
    } catch (thrown) {
      developerLog('ReaderBrightness', '更新应用亮度失败', asFailure(thrown))
      return false
    }
    this.applied = brightness
    return true
  }

  private async system(): Promise<number | null> {
    try {
      return this.screen && clamp(await this.screen.system())
    } catch (thrown) {
      developerLog('ReaderBrightness', '读取系统亮度失败', asFailure(thrown))
      return null
    }
  }
}

const screenStack = new BrightnessStack()

/** How bright the screen is while one reader is open. */
export class ReaderBrightness {
  private readonly storage = find(localStorageService)
  private readonly shown = signal<number | null>(null)

  constructor(private readonly stack = screenStack) {
    void stack.open(this, this.storage.readerBrightness).then((brightness) => {
      this.shown.value = brightness
    })
  }

  /** From 0 to 1; null where it can't be set. */
  get value(): ReadonlySignal<number | null> {
    return this.shown
  }

  readonly set = async (wanted: number): Promise<void> => {
    const brightness = clamp(wanted)
    if (brightness === this.shown.peek()) return
    this.shown.value = brightness
    if (await this.stack.set(this, brightness)) this.storage.saveReaderBrightness(brightness)
    else this.shown.value = null
  }

  close(): void {
    void this.stack.close(this)
  }
}
