import { onChange } from '../core/on-change'
import { listenToLifecycle } from '../platform/app-lifecycle'
import { type ApplicationTab, applicationTab } from './application-tab'

const minute = 60_000
/** After this time away from the app readers expect something new, in milliseconds. */
const longPause = 30 * minute

interface TabRefreshOptions {
  readonly tab: ApplicationTab
  /** How old a tab may be when the reader comes back to it from another, in minutes. */
  readonly freshMinutes: number
  readonly refresh: () => void
}

/** Loads a tab anew when its reader comes back to it after a while. */
export class TabRefresh {
  private loadedAt: number | null = null
  private pausedAt: number | null = null
  private readonly endings

  constructor({ tab, freshMinutes, refresh }: TabRefreshOptions) {
    const isOld = (since: number | null, age: number) => since !== null && Date.now() - since >= age
    this.endings = [
      onChange(
        () => applicationTab.value,
        (shown) => shown === tab && isOld(this.loadedAt, freshMinutes * minute) && refresh(),
      ),
      listenToLifecycle({
        paused: () => {
          this.pausedAt ??= Date.now()
        },
        resumed: () => {
          const since = this.pausedAt
          this.pausedAt = null
          if (this.loadedAt !== null && applicationTab.peek() === tab && isOld(since, longPause)) refresh()
        },
      }),
    ]
  }

  markLoaded = (): void => {
    this.loadedAt = Date.now()
  }

  stop = (): void => {
    for (const end of this.endings) end()
  }
}
