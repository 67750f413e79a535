import { computed, type ReadonlySignal, signal } from '@preact/signals'
import { type ApplicationTab, applicationTab, hasFirstWords } from '../../common/application-tab'
import { refreshUnreadCount } from '../../common/notifications/refresh-unread-count'
import { until } from '../../core/on-change'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { httpUtil } from '../../net/http-util'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { within } from '../../platform/within'
import type { VarnelBottomNavigationDestination } from '../../ui/bars/varnel-bottom-navigation-bar'
import { tabPages } from './tab-page'

export const allTabs: readonly ApplicationTab[] = ['home', 'explore', 'createCenter', 'shelf', 'profile']

/** The tabs that a guest finds an invitation in. */
const accountTabs: readonly ApplicationTab[] = ['createCenter', 'shelf', 'profile']

const tabOf = { home: 'home', explore: 'explore', library: 'shelf', profile: 'profile' } as const

const destinationOf = {
  home: 'home',
  explore: 'explore',
  createCenter: null,
  shelf: 'library',
  profile: 'profile',
} as const

/** How long all else waits for the first words, in milliseconds. */
const patience = 3000

/** Where readers go from the tabs, most often first: a page whose code is on its way would come in empty. */
const nextPages = ['/book-detail', '/reader', '/home/search', '/explore/rankings', '/booklist-detail'] as const

/** The main page: five tabs, of which those once visited stay alive. */
export class ApplicationController extends PageController {
  private readonly visited = signal<ReadonlySet<ApplicationTab>>(new Set())
  private readonly storage = find(localStorageService)
  /** Set while the server can't be reached; pages then show what the device has kept. */
  readonly offlineSince = find(httpUtil).offlineSince
  /** Whose pages the account tabs show; null for a guest. */
  private readonly account: ReadonlySignal<string | null> = computed(() => {
    this.storage.authRevision.value
    return this.storage.hasStoredSession ? (this.storage.userId ?? '') : null
  })

  constructor() {
    super()
    this.begin()
    this.watch(() => applicationTab.value, this.visit)
    this.watch(() => this.account.value, this.changeAccount)
    this.watch(() => hasFirstWords.value, this.prepareNext)
    this.onClose(listenToLifecycle({ resumed: this.countUnread }))
    this.onClose(() => {
      for (const tab of allTabs) tabPages[tab].close()
      applicationTab.value = 'home'
    })
  }

  protected override onReady(): void {
    this.countUnread()
    void this.offerUpdate()
  }

  get currentDestination(): VarnelBottomNavigationDestination | null {
    return destinationOf[applicationTab.value]
  }

  isVisited = (tab: ApplicationTab): boolean => this.visited.value.has(tab)

  /** Whether the tab shows an invitation instead of its page. */
  isInvitation = (tab: ApplicationTab): boolean => this.account.value === null && accountTabs.includes(tab)

  selectDestination = (destination: VarnelBottomNavigationDestination): void => {
    applicationTab.value = tabOf[destination]
  }

  selectCreate = (): void => {
    applicationTab.value = 'createCenter'
  }

  override handleBack(): boolean {
    return tabPages[applicationTab.peek()].current.peek()?.controller.handleBack() ?? false
  }

  private visit = (tab: ApplicationTab): void => {
    this.visited.value = new Set([...this.visited.peek(), tab])
    if (this.account.peek() === null && accountTabs.includes(tab)) return
    tabPages[tab].visit()
  }

  /** Beneath the page that a start leads to, the tab waits: that page has the line to itself. */
  private begin(): void {
    const visit = () => this.visit(applicationTab.peek())
    const isInFront = () => (navigator.topPage.value?.name ?? '/') === '/'
    if (isInFront()) visit()
    else {
      const timer = setTimeout(visit, patience)
      this.onClose(() => clearTimeout(timer))
      this.watch(isInFront, visit)
    }
  }

  private async offerUpdate(): Promise<void> {
    await within(
      patience,
      until(() => hasFirstWords.value),
    )
    const { offerUpdate } = await import('../../common/app-version/app-update-sheet')
    await offerUpdate(() => !this.isClosed)
  }

  private prepareNext = (): void => {
    tabPages.explore.prepare()
    if (this.account.peek() !== null) tabPages.shelf.prepare()
    for (const name of nextPages) navigator.prepare(name)
  }

  private countUnread = (): void => void (this.account.peek() !== null && refreshUnreadCount())

  /** Nothing of the last account stays on its tabs. */
  private changeAccount = (account: string | null): void => {
    for (const tab of accountTabs) {
      tabPages[tab].close()
      if (account !== null && this.visited.peek().has(tab)) tabPages[tab].visit()
    }
    this.countUnread()
  }
}
