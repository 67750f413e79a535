import { asFailure, Failure } from '../../platform/failure'
import type { ScopedPlatformKvStore } from '../../platform/key-value-store'
import type { CredentialVault } from '../../platform/secure-storage'
import { isJsonObject } from '../json'

/** The device can't be trusted with the session's credentials, or can't give them back. */
export class SecureCredentialStorageException extends Failure {
  constructor(cause?: Failure) {
    super('Secure credential storage unavailable', { cause })
  }

  /** The reader has told the browser to keep nothing of this site. */
  get isForbidden(): boolean {
    let cause = this.cause
    while (cause instanceof Error && cause.name !== 'SecurityError') cause = cause.cause
    return cause instanceof Error
  }

  static from(error: unknown): SecureCredentialStorageException {
    return error instanceof SecureCredentialStorageException
      ? error
      : new SecureCredentialStorageException(asFailure(error))
  }
}

const credentialKeys = [
  'auth.user_id',
  'auth.access_token',
  'auth.expires_at',
  'auth.refresh_token',
  'auth.refresh_expires_at',
  'auth.token_type',
  'auth.eligibility_intent',
]

/**
 * The sealed entry that holds all credentials as one JSON object. The device makes a write whole or not at all, and each
 * is read back. To be used under the credentials' lock only.
 */
export class CredentialEntry {
  private readonly name: string
  private readonly keys: ReadonlySet<string>

  constructor(
    private readonly namespace: string,
    private readonly vault: CredentialVault,
    private readonly plainStore: ScopedPlatformKvStore,
  ) {
    this.name = CredentialEntry.nameFor(namespace)
    this.keys = new Set(credentialKeys.map((key) => `${namespace}.${key}`))
  }

  static nameFor = (namespace: string) => `varnel.credentials.${namespace}.v1`

  holds = (key: string) => this.keys.has(key)

  read(): Promise<string | null> {
    return this.vault.read(this.name)
  }

  /** The credentials to start with. */
  async open(): Promise<string> {
    const stored = await this.read()
    const text = stored ?? this.plainCopies()
    if (stored === null) await this.write(text)
    for (const key of this.keys) this.plainStore.remove(key)
    return text
  }

  async write(text: string): Promise<void> {
    await this.vault.write(this.name, text)
    if ((await this.read()) !== text) throw new SecureCredentialStorageException()
  }

  /** Whether two texts of the entry hold the same session, with the same tokens to go on with. */
  isSameSession(one: string | null, other: string | null): boolean {
    const key = `${this.namespace}.auth.refresh_token`
    return one === other || this.parse(one ?? '{}').get(key) === this.parse(other ?? '{}').get(key)
  }

  /** Refuses an entry that this store can't have written. */
  parse(text: string): Map<string, string> {
    const json = parseJson(text)
    if (!isJsonObject(json)) throw new SecureCredentialStorageException()
    const members = Object.entries(json)
    const isOurs = members.every(([key, value]) => this.keys.has(key) && typeof value === 'string')
    if (!isOurs) throw new SecureCredentialStorageException()
    return new Map(members as [string, string][])
  }

  /** Builds without a sealed entry kept credentials among the plain values. */
  private plainCopies(): string {
    const copies = [...this.keys].map((key) => [key, this.plainStore.getString(key)] as const)
    return JSON.stringify(Object.fromEntries(copies.filter(([, value]) => value !== null)))
  }
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    // The parser's own words quote the text, and with it a token.
    throw new SecureCredentialStorageException()
  }
}
