import { type ReadonlySignal, signal } from '@preact/signals'
import type { ApplicationTab } from '../../common/application-tab'
import type { PageController } from '../../navigation/page-controller'
import { Borrowed, type PageModule, RouteInput } from '../../navigation/route'

type Load = () => Promise<{ default: PageModule }>

interface OpenTab {
  readonly page: PageModule['page']
  readonly controller: PageController
}

/** The page of one tab, made at the first visit and kept while the shell is open. */
export class TabPage {
  private readonly open = signal<OpenTab | null>(null)
  private opening = 0

  constructor(private readonly load: Load) {}

  /** Null until the page has arrived. */
  get current(): ReadonlySignal<OpenTab | null> {
    return this.open
  }

  async visit(): Promise<void> {
    if (this.open.peek()) return
    const opening = ++this.opening
    const { default: module } = await this.load()
    if (opening !== this.opening) return
    const made = module.controller(RouteInput.none)
    this.open.value = { page: module.page, controller: made instanceof Borrowed ? made.controller : made }
  }

  close(): void {
    this.opening++
    this.open.peek()?.controller.close()
    this.open.value = null
  }

  /** The page as a route of its own. It goes on with what the tab shows, when that is open. */
  asRoute = async (): Promise<PageModule> => {
    const { default: module } = await this.load()
    const shown = this.open.peek()
    return shown ? { page: module.page, controller: () => new Borrowed(shown.controller) } : module
  }
}

export const tabPages: Readonly<Record<ApplicationTab, TabPage>> = {
  home: new TabPage(() => import('./empty/empty-home-tab')),
  explore: new TabPage(() => import('./empty/empty-explore-tab')),
  createCenter: new TabPage(() => import('./empty/empty-create-center-tab')),
  shelf: new TabPage(() => import('./empty/empty-shelf-tab')),
  profile: new TabPage(() => import('./empty/empty-profile-tab')),
}
