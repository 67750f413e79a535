import { nothingOpened, type Opened } from './access'
import { Accounts } from './accounts'
import type { Privacy } from './areas/privacy'
import { type Profile, profileOfNew } from './areas/profile'
import type { Rating } from './areas/ratings'
import type { Report } from './areas/safety'
import { IdentityProvider } from './identity-provider'
import { firstPosts } from './library/voices'
import { PerAccount } from './per-account'
import { Posts } from './posts'
import { Sessions } from './sessions'
import { VerificationCodes } from './verification-codes'

/** All that the server remembers within a run. Each area keeps what it stores in a field of its own. */
export class State {
  /** Which environment the server says it is, and what it offers. */
  runtime = { environment: 'beta', features: { bookmark_positions: true, ai_collection: true } }
  readonly accounts: Accounts
  readonly sessions: Sessions
  readonly codes = new VerificationCodes()
  readonly identityProvider = new IdentityProvider()
  readonly profiles = new PerAccount<Profile>(profileOfNew)
  /** Pictures that readers have given of themselves, by id. */
  readonly avatars = new Map<string, Uint8Array<ArrayBuffer>>()
  readonly themeModes = new PerAccount<string>(() => 'system')
  readonly privacy = new PerAccount<Privacy>(() => ({ isWanted: true, acknowledgedNotice: '' }))
  readonly reports = new PerAccount<readonly Report[]>(() => [])
  readonly blockedUsers = new PerAccount<readonly string[]>(() => [])
  readonly ratings = new PerAccount<readonly Rating[]>(() => [])
  /** What readers wrote to the service, by idempotency key. */
  readonly feedback = new Map<string, Readonly<Record<string, unknown>>>()
  /** Whether the server wants to hear what readers do, and what it has heard, by event id. */
  readonly telemetry = { enabled: true, events: new Map<string, Readonly<Record<string, unknown>>>() }
  readonly posts = new Posts(firstPosts, (reader, userId) => this.blockedUsers.of(reader).includes(userId))
  readonly opened = new PerAccount<Opened>(() => nothingOpened)

  /** Another state's accounts stay signed in; the rest begins anew. */
  constructor(former?: State) {
    this.accounts = former?.accounts ?? new Accounts()
    this.sessions = former?.sessions ?? new Sessions()
  }
}
