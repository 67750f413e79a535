import { randomUUID } from 'node:crypto'
import type { Opened } from './access'
import { type Account, Accounts } from './accounts'
import type { ImportSession } from './areas/author-imports'
import type { Bookmark } from './areas/bookmarks'
import type { CoinOrder } from './areas/coin-orders'
import type { Wallet } from './areas/coins'
import type { Explanation } from './areas/explanations'
import type { GenerationRun } from './areas/generation'
import type { Privacy } from './areas/privacy'
import { type Profile, profileOfNew } from './areas/profile'
import type { Proof } from './areas/proofs'
import type { Rating } from './areas/ratings'
import type { Variant } from './areas/retranslations'
import type { Report } from './areas/safety'
import { noTaste, type Taste } from './areas/taste'
import { IdentityProvider } from './identity-provider'
import { type Booklist, firstBooklists } from './library/booklists'
import { type Conversation, firstConversations } from './library/conversations'
import { type Essay, firstEssays } from './library/essays'
import type { Highlight } from './library/highlights'
import { chancesOf } from './library/ids'
import type { Notice } from './library/notices'
import { ownBookPosts } from './library/own-books'
import { pastOf } from './library/pasts'
import { firstPosts } from './library/voices'
import { Manuscripts } from './manuscripts'
import { OwnBooks } from './own-books/own-books'
import { OwnImports } from './own-books/own-imports'
import { PerAccount } from './per-account'
import { Posts } from './posts'
import type { Reading } from './readings'
import { Sessions } from './sessions'
import { VerificationCodes } from './verification-codes'

/** Something that was looked at, and when. */
interface Viewed {
  readonly id: string
  readonly at: string
}

/** What the server remembers within a run, for several areas or for tests to look at. The rest an area keeps to itself. */
export class State {
  /** Which environment the server says it is, and what it offers. */
  runtime = { environment: 'beta', features: { bookmark_positions: true, ai_collection: true } }
  /** The newest version of the app, and what is said of it. */
  newestVersion: ({ readonly version_code: number; readonly url: string } & Readonly<Record<string, unknown>>) | null =
    null
  /** Which build of the server this is. */
  revision = randomUUID().replaceAll('-', '')
  /** Some catalogues can't be searched by length. */
  hasLengthFilters = true
  readonly accounts: Accounts
  readonly sessions: Sessions
  readonly codes = new VerificationCodes()
  readonly identityProvider = new IdentityProvider()
  readonly profiles = new PerAccount<Profile>(profileOfNew)
  readonly ownBooks = new OwnBooks()
  readonly themeModes = new PerAccount<string>(() => 'system')
  readonly privacy = new PerAccount<Privacy>(() => ({ isWanted: true, acknowledgedNotice: '' }))
  readonly reports = new PerAccount<readonly Report[]>(() => [])
  readonly blockedUsers = new PerAccount<readonly string[]>((account) => pastOf(account).blocks)
  readonly proofs = new PerAccount<readonly Proof[]>(() => [])
  /** What authors have here, with the pictures that they sent for it. */
  readonly manuscripts = new Manuscripts()
  readonly importSessions = new Map<string, ImportSession>()
  /** What was answered to writes that carry a key. */
  readonly answeredWrites = new Map<string, { readonly asked: string; readonly answer: object }>()
  readonly ratings = new PerAccount<readonly Rating[]>((account) => pastOf(account).ratings)
  /** What readers wrote to the service, by idempotency key. */
  readonly feedback = new Map<string, Readonly<Record<string, unknown>>>()
  /** Whether the server wants to hear what readers do, and what it has heard, by event id. */
  readonly telemetry = { enabled: true, events: new Map<string, Readonly<Record<string, unknown>>>() }
  private readonly isBlocked = (reader: Account, userId: string) => this.blockedUsers.of(reader).includes(userId)
  readonly posts = new Posts(
    firstPosts,
    this.isBlocked,
    (account, { id, likes }) => likes > 0 && pastOf(account).likes > 100 * chancesOf(`${account.userId} likes ${id}`)(),
  )
  /** What the readers of shared books say to each other. */
  readonly circle = {
    posts: new Posts(ownBookPosts, this.isBlocked, () => false),
    ratings: new PerAccount<readonly Rating[]>(() => []),
  }
  readonly ownImports = new OwnImports()
  readonly opened = new PerAccount<Opened>((account) => pastOf(account).opened)
  /** The ids of the works that readers keep. */
  readonly shelves = new PerAccount<readonly string[]>((account) => pastOf(account).shelf)
  /** The last place in each work, the newest first. */
  readonly readings = new PerAccount<readonly Reading[]>((account) => pastOf(account).readings)
  /** The ids of the booklists that readers follow, and of those whose discussion they have joined. */
  readonly subscriptions = new PerAccount<readonly string[]>((account) => pastOf(account).booklists)
  readonly memberships = new PerAccount<readonly string[]>((account) => pastOf(account).booklists)
  readonly follows = new PerAccount<readonly string[]>((account) => pastOf(account).follows)
  readonly wallets = new PerAccount<Wallet>((account) => pastOf(account).coins)
  readonly coinOrders = new Map<string, CoinOrder>()
  readonly likedEssays = new PerAccount<readonly string[]>(() => [])
  readonly favoriteEssays = new PerAccount<readonly string[]>(() => [])
  /** Pictures that readers have sent for their essays, by id. */
  readonly essayImages = new Map<string, { readonly type: string; readonly bytes: Uint8Array<ArrayBuffer> }>()
  readonly notices = new PerAccount<readonly Notice[]>((account) => pastOf(account).notices())
  readonly tastes = new PerAccount<Taste>(() => noTaste)
  /** Booklists in the making, by account and request id. */
  readonly generationRuns = new Map<string, GenerationRun>()
  /** Passages explained, by account and request id. */
  readonly explanations = new Map<string, Explanation>()
  /** Paragraphs translated once more, by idempotency key. */
  readonly variants = new Map<string, Variant>()
  /** The works that readers say are theirs. */
  readonly claims = new PerAccount<readonly string[]>((account) => pastOf(account).claims)
  private writtenConversations: Map<string, Conversation> | null = null
  /** By id; what was written before the start is read when somebody first looks. */
  get conversations(): Map<string, Conversation> {
    this.writtenConversations ??= new Map(firstConversations().map((it) => [it.id, it]))
    return this.writtenConversations
  }
  readonly acceptsStrangers = new PerAccount<boolean>(() => true)
  readonly viewedPosts = new PerAccount<readonly Viewed[]>((account) => {
    const { booklists } = pastOf(account)
    const posts = this.posts.of('collection_discussion_post').filter(({ place }) => booklists.includes(place))
    return posts.flatMap(({ id, parentId, createdAt: at }) => (parentId ? [] : { id, at }))
  })
  readonly viewedWorks = new PerAccount<readonly Viewed[]>((account) =>
    pastOf(account).readings.map(({ workId: id, updatedAt: at }) => ({ id, at })),
  )
  readonly highlights = new PerAccount<readonly Highlight[]>((account) => pastOf(account).highlights())
  readonly bookmarks = new PerAccount<readonly Bookmark[]>(() => [])

  private changedBooklists: readonly Booklist[] | null = null
  readonly booklists = (): readonly Booklist[] => this.changedBooklists ?? firstBooklists()
  setBooklists(booklists: readonly Booklist[]): void {
    this.changedBooklists = booklists
  }

  private changedEssays: readonly Essay[] | null = null
  /** The newest first. */
  readonly essays = (): readonly Essay[] => this.changedEssays ?? firstEssays()
  setEssays(essays: readonly Essay[]): void {
    this.changedEssays = essays
  }

  /** Another state's accounts stay signed in; the rest begins anew. */
  constructor(former?: State) {
    this.accounts = former?.accounts ?? new Accounts()
    this.sessions = former?.sessions ?? new Sessions()
  }
}
