// What belongs to one account and lives in memory or in a cache is forgotten when another signs in or the session ends.
// A service that holds such state registers how; nobody needs to know them all.

export interface AccountChange {
  readonly expiredUserId?: string
  readonly signedInUserId?: string
}

/** The places in line. A later reset may rely on the earlier ones. */
export const AccountResetOrder = {
  readerEventReporter: 1,
  behaviorTracker: 2,
  bookshelfSession: 3,
  collectionSubscriptionSession: 4,
  directMessageSession: 5,
  essaySession: 6,
  myCollectionsSession: 7,
  workCommentCountSession: 8,
  notificationUnreadSession: 9,
  personalLibrarySession: 10,
  readerHighlightSession: 11,
  responseCache: 12,
  readerContentCache: 13,
  followSession: 14,
} as const

export interface AccountReset {
  readonly order: number
  /** Registering a name again replaces its earlier reset. */
  readonly name: string
  readonly reset: (change: AccountChange) => void
}

const resets = new Map<string, AccountReset>()

export const registerAccountReset = (reset: AccountReset): void => void resets.set(reset.name, reset)

export function resetAccountScopedSessions(change: AccountChange = {}): void {
  for (const { reset } of [...resets.values()].sort((a, b) => a.order - b.order)) reset(change)
}
