import { type ReadonlySignal, signal } from '@preact/signals'
import type { ApplicationTab } from '../../common/application-tab'
import { bringPage, type PageTrouble } from '../../navigation/bring-page'
import { navigator } from '../../navigation/navigator'
import type { PageController } from '../../navigation/page-controller'
import type { PageModule } from '../../navigation/route'

interface OpenTab {
  readonly page: PageModule['page']
  readonly controller: PageController
}

/** The page of one tab, made at the first visit and kept while the shell is open. */
export class TabPage {
  private readonly open = signal<OpenTab | null>(null)
  private opening = 0
  /** What keeps the page away, if anything. */
  readonly trouble = signal<PageTrouble | null>(null)

  constructor(private readonly load: () => Promise<{ readonly default: PageModule<undefined> }>) {}

  /** Null until the page has arrived. */
  get current(): ReadonlySignal<OpenTab | null> {
    return this.open
  }

  /** Fetches the page's code, for a visit that comes soon. */
  prepare(): void {
    this.load().catch(() => {})
  }

  visit(): void {
    if (this.open.peek()) return
    const opening = ++this.opening
    void bringPage(this.trouble, this.load, (module) => {
      if (opening !== this.opening) return
      this.open.value = { page: module.page, controller: module.controller(undefined) }
    })
  }

  close(): void {
    this.opening++
    this.open.peek()?.controller.close()
    this.open.value = null
  }
}

export const tabPages: Readonly<Record<ApplicationTab, TabPage>> = {
  home: new TabPage(() => navigator.codeOf('/home')),
  explore: new TabPage(() => navigator.codeOf('/explore')),
  createCenter: new TabPage(() => navigator.codeOf('/create-center')),
  shelf: new TabPage(() => navigator.codeOf('/shelf')),
  profile: new TabPage(() => navigator.codeOf('/profile')),
}

/** Stands in the place of the profile for guests. */
export const guestProfile = new TabPage(() => import('./guest-profile-tab'))
