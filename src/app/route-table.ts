import type { RouteTable } from '../navigation/route'
import { accountRoutes } from './routes/account-routes'
import { booklistRoutes } from './routes/booklist-routes'
import { createCenterRoutes } from './routes/create-center-routes'
import { essayRoutes } from './routes/essay-routes'
import { exploreRoutes } from './routes/explore-routes'
import { messageRoutes } from './routes/message-routes'
import { ownBooksRoutes } from './routes/own-books-routes'
import { peopleRoutes } from './routes/people-routes'
import { recordsRoutes } from './routes/records-routes'
import { settingsRoutes } from './routes/settings-routes'
import { shellRoutes } from './routes/shell-routes'
import { walletRoutes } from './routes/wallet-routes'
import { worksRoutes } from './routes/works-routes'

/** Every screen of the app by the name it is opened with: its file, who may enter, and what an address of it means. */
export const routeTable: RouteTable = {
  ...shellRoutes,
  ...accountRoutes,
  ...worksRoutes,
  ...ownBooksRoutes,
  ...booklistRoutes,
  ...exploreRoutes,
  ...peopleRoutes,
  ...essayRoutes,
  ...messageRoutes,
  ...createCenterRoutes,
  ...walletRoutes,
  ...recordsRoutes,
  ...settingsRoutes,
}
