import { Hono, type MiddlewareHandler } from 'hono'
import { compress } from 'hono/compress'
import { accountSecurityArea } from './areas/account-security'
import { authArea } from './areas/auth'
import { authorCatalogArea } from './areas/author-catalog'
import { authorImportsArea } from './areas/author-imports'
import { authorPublishArea } from './areas/author-publish'
import { authorRevenueArea } from './areas/author-revenue'
import { authorRevisionsArea } from './areas/author-revisions'
import { authorWorksArea } from './areas/author-works'
import { booklistNoticesArea } from './areas/booklist-notices'
import { booklistsArea } from './areas/booklists'
import { bookmarksArea } from './areas/bookmarks'
import { bookshelfArea } from './areas/bookshelf'
import { catalogueArea } from './areas/catalogue'
import { chaptersArea } from './areas/chapters'
import { checkoutArea } from './areas/checkout'
import { clientArea } from './areas/client'
import { coinOrdersArea } from './areas/coin-orders'
import { coinsArea } from './areas/coins'
import { commentsArea } from './areas/comments'
import { discussionsArea } from './areas/discussions'
import { essaysArea } from './areas/essays'
import { eventsArea } from './areas/events'
import { explanationsArea } from './areas/explanations'
import { exploreArea } from './areas/explore'
import { generationArea } from './areas/generation'
import { highlightsArea } from './areas/highlights'
import { homeArea } from './areas/home'
import { languagesArea } from './areas/languages'
import { likesArea } from './areas/likes'
import { mediaArea } from './areas/media'
import { messagesArea } from './areas/messages'
import { notificationsArea } from './areas/notifications'
import { ownBookCircleArea } from './areas/own-book-circle'
import { ownBookImportsArea } from './areas/own-book-imports'
import { ownBookSharingArea } from './areas/own-book-sharing'
import { ownBooksArea } from './areas/own-books'
import { privacyArea } from './areas/privacy'
import { profileArea } from './areas/profile'
import { proofsArea } from './areas/proofs'
import { ratingsArea } from './areas/ratings'
import { readingArea } from './areas/reading'
import { retranslationsArea } from './areas/retranslations'
import { reviewsArea } from './areas/reviews'
import { safetyArea } from './areas/safety'
import { tasteArea } from './areas/taste'
import { typefacesArea } from './areas/typefaces'
import { usersArea } from './areas/users'
import { verificationArea } from './areas/verification'
import { workAssetsArea } from './areas/work-assets'
import { workTextArea } from './areas/work-text'
import { worksArea } from './areas/works'
import { presentWorld } from './library/library'
import { NextAnswers, type Trouble } from './next-answers'
import { Refusal, refuse } from './refusal'
import { State } from './state'

/** The areas of the API; one line adds one. */
const areas = [
  clientArea,
  authArea,
  verificationArea,
  accountSecurityArea,
  profileArea,
  privacyArea,
  languagesArea,
  safetyArea,
  ratingsArea,
  eventsArea,
  worksArea,
  chaptersArea,
  mediaArea,
  typefacesArea,
  commentsArea,
  reviewsArea,
  bookshelfArea,
  readingArea,
  highlightsArea,
  bookmarksArea,
  booklistsArea,
  discussionsArea,
  coinsArea,
  coinOrdersArea,
  checkoutArea,
  authorRevenueArea,
  usersArea,
  essaysArea,
  homeArea,
  catalogueArea,
  exploreArea,
  notificationsArea,
  likesArea,
  tasteArea,
  booklistNoticesArea,
  generationArea,
  explanationsArea,
  retranslationsArea,
  workTextArea,
  messagesArea,
  authorWorksArea,
  authorRevisionsArea,
  authorImportsArea,
  authorPublishArea,
  authorCatalogArea,
  workAssetsArea,
  proofsArea,
  ownBookImportsArea,
  ownBookSharingArea,
  ownBooksArea,
  ownBookCircleArea,
]

export interface LocalServer {
  readonly app: Hono
  /** What `fetch` would do if the server stood behind its public address; a lost connection rejects. */
  readonly fetch: (request: Request) => Promise<Response>
  readonly state: State
  /** Every request so far, in the order of arrival. */
  readonly log: readonly LoggedRequest[]
  /** Lets something go wrong with the next answers to requests whose path begins with the given one. */
  readonly next: (path: string, trouble: Trouble) => void
  /** Ends all trouble. */
  readonly recover: () => void
}

/** One world: the platform's API with a memory of its own. */
export function createLocalServer(former?: State): LocalServer {
  const state = new State(former)
  const log: LoggedRequest[] = []
  const answers = new NextAnswers()
  const app = new Hono()
  app.use(compress(), logRequests(log), answers.middleware, (_c, next) => presentWorld.run(state.manuscripts, next))
  for (const area of areas) area(app, state)
  app.notFound((c) => {
    // The app only hears what it hears of a book that is gone.
    console.error(`The local server has no ${c.req.method} ${c.req.path}`)
    return refuse(c, new Refusal(404, 'not_found'))
  })
  app.onError((error, c) => {
    if (error instanceof Refusal) return refuse(c, error)
    console.error(error)
    return refuse(c, new Refusal(500, 'internal_error'))
  })
  return {
    app,
    fetch: (request) => Promise.race([app.fetch(request), aborted(request.signal)]),
    state,
    log,
    next: (path, trouble) => answers.add(path, trouble),
    recover: () => answers.clear(),
  }
}

const aborted = (signal: AbortSignal) =>
  new Promise<never>((_resolve, reject) => signal.addEventListener('abort', () => reject(signal.reason)))

export interface LoggedRequest {
  readonly method: string
  readonly path: string
  readonly query: Readonly<Record<string, string>>
  readonly headers: Readonly<Record<string, string>>
  /** The JSON body, when there was one. */
  readonly body: unknown
  /** 0 until the answer is made, and for ever when the connection was lost. */
  status: number
}

/** Remembers every request in the order of arrival. */
const logRequests =
  (log: LoggedRequest[]): MiddlewareHandler =>
  async (c, next) => {
    const isJson = c.req.header('content-type')?.startsWith('application/json')
    const entry: LoggedRequest = {
      method: c.req.method,
      path: c.req.path,
      query: c.req.query(),
      headers: c.req.header(),
      body: isJson ? await c.req.json().catch(() => null) : null,
      status: 0,
    }
    log.push(entry)
    await next()
    entry.status = c.res.status
  }
