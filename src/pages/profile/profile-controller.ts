import { computed, signal } from '@preact/signals'
import type { UserProfile } from '../../api/profile/user-profile'
import { userProfileApi } from '../../api/profile/user-profile-api'
import type { ReaderHighlight } from '../../api/reader/highlight'
import { readerHighlightApi } from '../../api/reader/reader-highlight-api'
import { type ReaderReadingHistoryItem, readerReadingHistoryApi } from '../../api/reader/reader-reading-history-api'
import type { ReaderWeeklyReadingStats } from '../../api/reader/reading-stats'
import { type ReaderUserStats, readerUserApi } from '../../api/users/reader-user-api'
import { mergeHighlightGroups } from '../../common/marks/merge-highlight-groups'
import { readerHighlightSession } from '../../common/marks/reader-highlight-session'
import { refreshUnreadCount } from '../../common/notifications/refresh-unread-count'
import { FollowListArgs, type FollowListKind, UserHomeArgs } from '../../common/route-arguments/people-routes'
import { TabRefresh } from '../../common/tab-refresh'
import type { Latest, Read } from '../../core/latest'
import { compareNewestFirst } from '../../core/newest-first'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { ignoreFailure } from '../../platform/failure'
import { i18nService } from '../../text/i18n-service'

/** How long the rows below wait for the highlight of the day, so that they don't jump, in milliseconds. */
const patience = 1000

/** The Me tab: who the reader is, what they have read lately, and the way to everything of their own. */
export class ProfileController extends PageController {
  private readonly history = find(readerReadingHistoryApi)
  private readonly i18n = find(i18nService)
  private readonly profileLoads = this.latest()
  private readonly statsLoads = this.latest()
  private readonly weekLoads = this.latest()
  private readonly historyLoads = this.latest()
  private readonly highlightLoads = this.latest()
  private readonly readings = signal<readonly ReaderReadingHistoryItem[]>([])
  private readonly highlights = signal<readonly ReaderHighlight[] | null>(null)
  private readonly hasWaited = signal(false)
  readonly profile = signal<UserProfile | null>(null)
  readonly stats = signal<ReaderUserStats | null>(null)
  readonly week = signal<ReaderWeeklyReadingStats | null>(null)
  private refreshing: Promise<void> | null = null
  private readonly tabRefresh = new TabRefresh({
    tab: 'profile',
    freshMinutes: 1,
    refresh: () => void this.refresh(),
  })

  constructor() {
    super()
    this.onClose(this.tabRefresh.stop)
    this.watch(
      () => this.i18n.contentLocaleRevision.value,
      () => void this.refresh(),
    )
    this.watch(
      () => find(readerHighlightSession).revision.value,
      () => void this.loadHighlights(anew),
    )
    void this.load(keptFirst)
    setTimeout(() => {
      this.hasWaited.value = true
    }, patience)
  }

  readonly hasFailed = computed(
    () => !this.profile.value && !this.profileLoads.busy.value && this.profileLoads.failure.value !== null,
  )

  readonly latestTitle = computed(
    () =>
      this.readings.value
        .filter(({ updatedAt }) => updatedAt)
        .toSorted((a, b) => compareNewestFirst(a.updatedAt, b.updatedAt))[0]?.title ?? null,
  )

  /** Whether there is a highlight of the day, or it has been waited for long enough. */
  readonly isRevisitSettled = computed(() => this.highlights.value !== null || this.hasWaited.value)

  /** The highlight of the day: another one each day. */
  readonly revisit = computed(() => {
    const quotable = (this.highlights.value ?? []).filter(
      ({ available, selectedText }) => available && selectedText.trim(),
    )
    return quotable[dayNumber(new Date()) % quotable.length] ?? null
  })

  /** Asks the server for everything; who asks meanwhile waits for the same answers. */
  refresh = (): Promise<void> => {
    this.refreshing ??= this.load(anew).finally(() => {
      this.refreshing = null
    })
    return this.refreshing
  }

  retryProfile = (): void => void this.loadProfile(anew)

  openHome = async (): Promise<void> => {
    await navigator.push('/user-home', new UserHomeArgs(null))
    if (!this.isClosed) await this.refresh()
  }

  /** There the reader may change how they appear. */
  openSettings = async (): Promise<void> => {
    await navigator.push('/profile/settings')
    if (!this.isClosed) await this.loadProfile(anew)
  }

  openFollowList = async (kind: FollowListKind): Promise<void> => {
    await navigator.push('/profile/follow-list', new FollowListArgs(this.userId, kind))
    if (!this.isClosed) await this.loadStats(anew)
  }

  private get userId(): string {
    return find(localStorageService).userId ?? ''
  }

  private async load(how: How): Promise<void> {
    await Promise.all([
      refreshUnreadCount(),
      this.loadProfile(how),
      this.loadStats(how),
      this.loadHighlights(how),
      how(this.weekLoads, this.history.weeklyStats(), (week) => {
        this.week.value = week
      }),
      how(this.historyLoads, this.history.list(), (readings) => {
        this.readings.value = readings
      }),
    ])
    this.tabRefresh.markLoaded()
  }

  private async loadProfile(how: How): Promise<void> {
    const { localeRevision } = this.i18n
    const revision = localeRevision.peek()
    await how(this.profileLoads, find(userProfileApi).profile(), (profile) => {
      this.profile.value = profile
    })
    // An older answer would turn back the language that the reader has just chosen.
    const isCurrent = revision === localeRevision.peek() && !this.profileLoads.failure.peek()
    if (isCurrent) await this.i18n.useAccountLocale(this.profile.peek()?.interfaceLocale ?? null).catch(ignoreFailure)
  }

  private loadStats = (how: How) =>
    how(this.statsLoads, find(readerUserApi).profile(this.userId), ({ stats }) => {
      this.stats.value = stats
    })

  private loadHighlights = (how: How) =>
    how(this.highlightLoads, find(readerHighlightApi).list({ limit: 20 }), ({ items }) => {
      this.highlights.value = mergeHighlightGroups(items)
    })
}

type How = <T>(loads: Latest, read: Read<T>, take: (value: T) => void) => Promise<void>

const keptFirst: How = (loads, read, take) => loads.show(read, take)
const anew: How = (loads, read, take) => loads.run(read.ask, take)

/** Counts days by the calendar of where the reader is. */
const dayNumber = (time: Date) => Date.UTC(time.getFullYear(), time.getMonth(), time.getDate()) / (24 * 3600_000)
