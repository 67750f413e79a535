import { type ReadonlySignal, signal } from '@preact/signals'
import type { Lock } from '../../platform/locks'
import { resetAccountScopedSessions } from '../account-scope'
import { parseIsoDate } from '../iso-date'
import { findExisting, provide, service } from '../registry'
import { isUsableAuthToken } from '../usable-auth-token'
import type { AccountRecord } from './account-record'
import { CredentialEntry } from './credential-entry'
import { dismissedCollections, dismissedWorks } from './home-dismissals'
import { type ReaderResume, readerResume } from './reader-resume'
import { SecureKeyValueStore } from './secure-key-value-store'
import { platformDevice, type StorageDevice } from './storage-device'
import { storageNamespace } from './storage-namespace'
import { parseStoredJson } from './stored-json'
import { StoredSettings } from './stored-settings'

/** Another tab may hold a lock for as long as a slow server takes, in milliseconds. */
const slowServer = 30_000

/** The tokens of a session as they are kept; both expiries in ISO-8601. */
export interface StoredAuthToken {
  readonly userId: string
  readonly accessToken: string
  readonly expiresAt: string
  readonly refreshToken: string
  readonly refreshExpiresAt: string
}

/**
 * The small things the client keeps on the device: the session, settings, and what features remember for each account.
 * Reads and writes are immediate. All keys carry the build's storage namespace, so that builds for different servers never see
 * each other's data.
 */
export class LocalStorageService extends StoredSettings {
  private readonly revision = signal(0)
  /** Rises with every change of the stored session, also when another tab has made it. */
  readonly authRevision: ReadonlySignal<number> = this.revision
  /** Called after another tab has signed in, signed out or changed the account. */
  onAccountChangedElsewhere: () => void = () => {}
  /** Rises when the session ends or changes hands; new tokens for the same account leave it alone. */
  private sessionGeneration = 0

  private constructor(
    private readonly store: SecureKeyValueStore,
    private readonly namespace: string,
    private readonly refreshLock: Lock,
    private readonly lock: StorageDevice['lock'],
  ) {
    super()
    store.onAdopted = (previous) => this.followOtherTab(previous.get(this.storedKey('auth.user_id')) ?? null)
  }

  /** The registered instance, opened on the first call. Fails with `SecureCredentialStorageException`. */
  static async ensureInitialized(): Promise<LocalStorageService> {
    const opened = findExisting(localStorageService)
    if (opened) return opened
    const namespace = storageNamespace()
    return provide(localStorageService, await LocalStorageService.open(platformDevice(), namespace))
  }

  /** Gives up a session that the device can't give back. Whatever else is kept stays. */
  static async abandonSession(): Promise<void> {
    const entry = CredentialEntry.nameFor(storageNamespace())
    await platformDevice().vault.remove(entry)
  }

  static async open(device: StorageDevice, namespace: string): Promise<LocalStorageService> {
    const store = await SecureKeyValueStore.open(device, namespace)
    const refreshLock = device.lock(`varnel.refresh.${namespace}`, slowServer)
    return new LocalStorageService(store, namespace, refreshLock, device.lock)
  }

  getString(key: string): string | null {
    return this.store.getString(this.storedKey(key))
  }

  setString(key: string, value: string): void {
    this.store.setString(this.storedKey(key), value)
  }

  remove(key: string): void {
    this.store.remove(this.storedKey(key))
  }

  accountKey(key: string, userId: string | null = this.userId): string {
    return `${key}.account.${userId || 'anonymous'}`
  }

  readRecord<T>(record: AccountRecord<T>, userId?: string): T {
    return readText(record, this.getString(this.accountKey(record.key, userId)))
  }

  /** Stores a record, or with null removes it. */
  writeRecord<T>(record: AccountRecord<T>, value: T | null, userId?: string): void {
    const key = this.accountKey(record.key, userId)
    if (value === null) this.remove(key)
    else this.setString(key, textOf(record, value))
  }

  /**
   * Changes a record that several tabs add to, or with null removes it. The change runs again on what another tab has
   * stored meanwhile, so it must not do anything else.
   */
  changeRecord<T>(record: AccountRecord<T>, change: (value: T) => T | null, userId?: string): void {
    this.store.change(this.storedKey(this.accountKey(record.key, userId)), (stored) => {
      const value = change(readText(record, stored))
      return value === null ? null : textOf(record, value)
    })
  }

  /** Waits until the device has the record as it is now; fails when it doesn't take it. */
  recordSaved(record: Pick<AccountRecord<unknown>, 'key'>, userId?: string): Promise<void> {
    return this.store.saved(this.storedKey(this.accountKey(record.key, userId)))
  }

  /** Runs work that must not happen in two tabs at once. Fails with `LockFailure` when another tab hangs. */
  inOneTab = <T>(name: string, run: () => Promise<T>): Promise<T> => this.lock(this.storedKey(name), slowServer)(run)

  /** The keys of the present account's records that begin so. */
  recordKeys(prefix: string): readonly string[] {
    const [start, end] = [this.storedKey(prefix), this.accountKey('')]
    const keys = this.store.plainKeys().filter((key) => key.startsWith(start) && key.endsWith(end))
    return keys.map((key) => key.slice(this.storedKey('').length, -end.length))
  }

  /** Remembers the open book for the next start; guests start anew. */
  saveReaderResume(target: ReaderResume | null): void {
    this.writeRecord(readerResume, target?.id && this.userId ? target : null)
  }

  /** Returns the book to open again, and forgets it. */
  takeReaderResume(): ReaderResume | null {
    const target = this.readRecord(readerResume)
    this.writeRecord(readerResume, null)
    return target
  }

  get userId(): string | null {
    return this.getString('auth.user_id')
  }

  get accessToken(): string | null {
    return this.getString('auth.access_token')
  }

  get refreshToken(): string | null {
    return this.getString('auth.refresh_token')
  }

  get authExpiresAt(): Date | null {
    return parseIsoDate(this.getString('auth.expires_at') ?? '')
  }

  get authRefreshExpiresAt(): Date | null {
    return parseIsoDate(this.getString('auth.refresh_expires_at') ?? '')
  }

  get hasStoredSession(): boolean {
    return this.userId !== null || Boolean(this.accessToken) || Boolean(this.refreshToken)
  }

  get hasUsableAuthToken(): boolean {
    return isUsableAuthToken(this.accessToken, this.authExpiresAt)
  }

  /** Whether requests may count on the session: there is an access token, or a refresh token that can fetch one. */
  get hasUsableSession(): boolean {
    return Boolean(this.accessToken) || isUsableAuthToken(this.refreshToken, this.authRefreshExpiresAt)
  }

  /**
   * Compare it before and after a wait: when it has changed, another account is signed in by now, and the result must be
   * dropped.
   */
  get sessionIdentity(): string {
    return `${this.userId ?? 'anonymous'}:${this.sessionGeneration}`
  }

  saveAuthToken(token: StoredAuthToken): void {
    const previous = this.userId
    const isSameUser = previous === token.userId
    if (!isSameUser) {
      this.sessionGeneration++
      this.writeRecord(readerResume, null, token.userId)
    }
    this.store.transaction(isSameUser ? 'continues' : 'replaces', () => {
      if (token.userId) this.setString('auth.user_id', token.userId)
      else this.remove('auth.user_id')
      this.setString('auth.access_token', token.accessToken)
      this.setString('auth.expires_at', token.expiresAt)
      this.setString('auth.refresh_token', token.refreshToken)
      this.setString('auth.refresh_expires_at', token.refreshExpiresAt)
      this.remove('auth.telegram_explicit_logout')
    })
    if (!previous && token.userId) {
      dismissedWorks.moveFromGuest(this, token.userId)
      dismissedCollections.moveFromGuest(this, token.userId)
    }
    this.revision.value++
  }

  /** Drops a token that has run out. The session goes on with its refresh token. */
  clearAccessToken(): void {
    this.store.transaction('continues', () => {
      this.remove('auth.access_token')
      this.remove('auth.expires_at')
    })
    this.revision.value++
  }

  /** Ends the session. What the account keeps on the device is found again when it signs in. */
  clearAuthToken(): void {
    this.sessionGeneration++
    this.writeRecord(readerResume, null)
    this.store.transaction('replaces', () => {
      for (const key of sessionKeys) this.remove(key)
    })
    this.revision.value++
  }

  /** Waits until the device has the credentials; fails with `SecureCredentialStorageException` when it doesn't. */
  flushSecrets = (): Promise<void> => this.store.flush()

  /**
   * Runs work that must not happen in two tabs at once, such as a refresh of tokens that are good for one use. Newer
   * credentials of another tab have been taken over when it starts. Not to be nested.
   */
  withCredentialsLock<T>(run: () => Promise<T>): Promise<T> {
    return this.refreshLock(async () => {
      await this.store.adoptNewer()
      return run()
    })
  }

  setTelegramExplicitLogout = (): void => this.setString('auth.telegram_explicit_logout', '1')

  /** Removes everything kept for an account, and its session when it is the signed-in one. */
  eraseDeletedAccount(userId: string): void {
    for (const key of this.store.plainKeys()) {
      if (key.startsWith(`${this.namespace}.`) && key.endsWith(`.account.${userId}`)) this.store.remove(key)
    }
    if (this.userId === userId) this.clearAuthToken()
  }

  private followOtherTab(previousUserId: string | null): void {
    const isOtherAccount = this.userId !== previousUserId
    if (isOtherAccount) this.sessionGeneration++
    this.revision.value++
    if (!isOtherAccount) return
    resetAccountScopedSessions({
      expiredUserId: previousUserId ?? undefined,
      signedInUserId: this.userId ?? undefined,
    })
    this.onAccountChangedElsewhere()
  }

  private storedKey = (key: string) => `${this.namespace}.${key}`
}

const readText = <T>({ fromJson }: AccountRecord<T>, text: string | null): T => fromJson(parseStoredJson(text))

const textOf = <T>({ toJson }: AccountRecord<T>, value: T) => JSON.stringify(toJson ? toJson(value) : value)

export const localStorageService = service<LocalStorageService>('LocalStorageService', () => {
  throw new Error('Start-up opens the local storage before anything asks for it')
})

const sessionKeys = [
  'auth.access_token',
  'auth.expires_at',
  'auth.user_id',
  'auth.refresh_token',
  'auth.refresh_expires_at',
  'auth.token_type',
  'auth.eligibility_intent',
  // Earlier builds kept these for whoever was signed in.
  'search.recent_queries',
  'reader.collection_generation_run',
  'reader.collection_generation_save_key',
]
