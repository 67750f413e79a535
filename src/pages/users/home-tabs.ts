import { signal } from '@preact/signals'
import type { PagedList } from '../../common/lists/paged-list'

export type HomeTab = 'notes' | 'works' | 'essays' | 'booklists' | 'reviews'

type TabList = Pick<PagedList<never>, 'load' | 'refresh' | 'first'>

/** The lists of somebody's home, of which one shows. Each is loaded when it is first looked at. */
export class HomeTabs {
  readonly names: readonly HomeTab[]
  readonly selected

  constructor(private readonly lists: Readonly<Partial<Record<HomeTab, TabList>>>) {
    this.names = Object.keys(lists) as HomeTab[]
    this.selected = signal(this.names[0]!)
    // The owner is still being made.
    queueMicrotask(() => this.load())
  }

  select = (tab: HomeTab): void => {
    this.selected.value = tab
    this.load()
  }

  refresh = (): Promise<boolean> => this.list.refresh()

  private get list(): TabList {
    return this.lists[this.selected.peek()]!
  }

  private load(): void {
    if (this.list.first.peek() === null) void this.list.load()
  }
}
