import { signal } from '@preact/signals'
import type { ReaderNotification } from '../../api/notifications/reader-notification-api'
import type { ReaderFeedActivity } from '../../api/shelf/reader-activity-api'
import { applicationTab } from '../../common/application-tab'
import { NotificationNavigator } from '../../common/notifications/notification-navigator'
import { BooklistDetailArgs } from '../../common/route-arguments/booklist-routes'
import { EssayDetailArgs } from '../../common/route-arguments/essay-routes'
import { PersonalLibraryBookArgs, PersonalLibraryImportArgs } from '../../common/route-arguments/own-books-routes'
import { PersonalLibraryReaderArgs } from '../../common/route-arguments/personal-library-reader-args'
import { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import type { KnownWork } from '../../common/route-arguments/works-routes'
import { TabRefresh } from '../../common/tab-refresh'
import { BookDetailPresenter } from '../../common/works/book-detail-presenter'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { asFailure } from '../../platform/failure'
import { within } from '../../platform/within'
import { i18nService } from '../../text/i18n-service'
import { ShelfBooklists } from './booklists/shelf-booklists'
import { type ShelfBookEntry, ShelfBooks } from './books/shelf-books'
import { ShelfManager } from './books/shelf-manager'
import { isDiscussion, ShelfFeed } from './feed/shelf-feed'
import { ShelfReminders } from './reminders/shelf-reminders'

export const shelfSections = ['shelf', 'booklists', 'discussion'] as const
export type ShelfSection = (typeof shelfSections)[number]

/** News is asked for this often while the reader looks at the shelf, in milliseconds. */
const newsInterval = 30_000

/** How long the books wait at first for the news and for each other, in milliseconds. */
const patience = 1000

/** The shelf tab: books, booklists, and news of what the reader follows. */
export class ShelfController extends PageController {
  readonly section = signal<ShelfSection>('shelf')
  readonly reminders = new ShelfReminders()
  /** Whether something is missing that would soon move the books: news above them, or others between them. */
  readonly isRestAwaited = signal(true)
  readonly books = new ShelfBooks(this.latest(), () => this.reminders.updateTimes.value)
  readonly manager = new ShelfManager(this.books)
  readonly booklists = new ShelfBooklists(this, this.latest(), this.latest())
  readonly feed = new ShelfFeed(this.latest())
  private readonly notifications = new NotificationNavigator(() => !this.isClosed)
  private readonly isInFront = signal(true)

  constructor() {
    super()
    const paused = () => {
      this.isInFront.value = false
    }
    const resumed = () => {
      this.isInFront.value = true
      if (applicationTab.peek() === 'shelf') this.lookForChanges()
    }
    this.onClose(listenToLifecycle({ paused, resumed }))
    const refresh = () => {
      void this.refreshBooks()
      if (this.section.peek() === 'booklists') void this.booklists.refresh()
    }
    const tabRefresh = new TabRefresh({ tab: 'shelf', freshMinutes: 0, refresh })
    tabRefresh.markLoaded()
    this.onClose(tabRefresh.stop)
    this.watch(
      () => this.manager.canStart.value,
      (hasBooks) => hasBooks || this.manager.leave(),
    )
    const { localeRevision, contentLocaleRevision } = find(i18nService)
    this.watch(() => localeRevision.value + contentLocaleRevision.value, this.reloadInNewLanguage)
    this.pollNews()
  }

  protected override onReady(): void {
    const isNewsHere = !this.reminders.isLoading.peek()
    const firstMoment = within(patience, this.refreshBooks())
    const show = () => {
      this.isRestAwaited.value = false
    }
    void firstMoment.then(show)
    // Nothing is missing that could push them aside.
    void this.books.areKept().then((areKept) => areKept && isNewsHere && show())
    void this.books.holdAfter(firstMoment)
  }

  override handleBack(): boolean {
    const { isOn, leave } = this.manager
    if (!isOn.peek()) return false
    leave()
    return true
  }

  select = (section: ShelfSection): void => {
    if (section === this.section.peek()) return
    this.section.value = section
    this.manager.leave()
    if (section === 'discussion') this.feed.open()
    else this.lookForChanges()
  }

  /** Also after reading, which changes what is new and how far the reader has come. */
  refreshBooks = async (): Promise<void> => {
    await Promise.all([this.reminders.load(), this.books.load()])
  }

  openBook = ({ id, own, title }: ShelfBookEntry): Promise<void> =>
    this.visit(
      own
        ? navigator.push('/shelf/personal-library/reader', new PersonalLibraryReaderArgs(id))
        : navigator.push('/reader', new ReaderRouteArgs(id, { title })),
    )

  openDetail = ({ id, own }: Pick<ShelfBookEntry, 'id' | 'own'>, known?: KnownWork): Promise<void> =>
    this.visit(own ? openOwnBook(id) : BookDetailPresenter.openPage(id, known))

  /** A new one, or one that is under way. */
  openImport = (sessionId?: string): Promise<void> =>
    this.visit(
      navigator.push(
        '/shelf/personal-library/import',
        sessionId ? new PersonalLibraryImportArgs(sessionId) : undefined,
      ),
    )

  openAllReminders = (): Promise<void> => this.visit(navigator.push('/home/notification-center', 'update'))

  openReminder = (notification: ReaderNotification): Promise<void> => {
    void this.reminders.clear([notification])
    return this.visit(quietly(`openReminder:${notification.id}`, this.notifications.open(notification)))
  }

  openActivity = async (activity: ReaderFeedActivity): Promise<void> => {
    const { targetType, targetId, activityId } = activity
    if (isDiscussion(activity)) {
      await navigator.push('/discussion-detail', new BooklistDetailArgs(targetId, { discussionId: activityId }))
      await quietly('discussionActivity', this.feed.refreshDiscussion(activity))
    } else if (targetId !== '') await targets[targetType]?.(targetId)
  }

  /** Another device may have brought own books, or read on, and made or deleted booklists. */
  private lookForChanges(): void {
    if (this.section.peek() === 'booklists') void this.booklists.refresh()
    else void this.books.loadLibrary(false)
  }

  /** Titles and news came in the language before. */
  private reloadInNewLanguage = (): void => {
    void this.refreshBooks()
    void this.booklists.refresh()
    this.feed.reloadInNewLanguage()
  }

  private async visit(page: Promise<unknown>): Promise<void> {
    await page
    if (!this.isClosed) await this.refreshBooks()
  }

  private pollNews(): void {
    let timer: ReturnType<typeof setInterval> | undefined
    const stop = () => clearInterval(timer)
    const isWatched = () =>
      this.isInFront.value && applicationTab.value === 'shelf' && this.section.value !== 'discussion'
    // The notification center shows the same news: while it lies over the shelf, it stays as the reader found it.
    const ask = () => void (navigator.pages.length === 1 && this.reminders.load())
    const follow = (isWatching: boolean) => {
      stop()
      if (isWatching) timer = setInterval(ask, newsInterval)
    }
    follow(isWatched())
    this.watch(isWatched, follow)
    this.onClose(stop)
  }
}

async function quietly(label: string, work: Promise<unknown>): Promise<void> {
  try {
    await work
  } catch (thrown) {
    developerLog('ShelfController', `书架页接口失败：${label}`, asFailure(thrown))
  }
}

const openOwnBook = (bookId: string): Promise<unknown> =>
  navigator.push('/shelf/personal-library/book', new PersonalLibraryBookArgs(bookId))

export const openBooklist = (collectionId: string): Promise<unknown> =>
  navigator.push('/booklist-detail', new BooklistDetailArgs(collectionId))

/** Where an activity leads, by the server's word for it. */
const targets: Readonly<Record<string, (id: string) => Promise<unknown>>> = {
  work: BookDetailPresenter.openPage,
  collection: openBooklist,
  booklist: openBooklist,
  essay: (id) => navigator.push('/essay-detail', new EssayDetailArgs(id)),
}
