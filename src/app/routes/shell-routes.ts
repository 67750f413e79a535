import type { RoutesOf } from '../../navigation/route'
import { tabPages } from '../shell/tab-page'

export const shellRoutes: RoutesOf<'/' | '/splash' | '/home' | '/explore' | '/create-center' | '/shelf' | '/profile'> =
  {
    '/': { load: () => import('../shell/application-page'), guests: true },
    '/splash': { load: () => import('../splash/splash-page'), guests: true, transition: 'none' },
    '/home': { load: tabPages.home.asRoute, guests: true },
    '/explore': { load: tabPages.explore.asRoute, guests: true },
    '/create-center': { load: tabPages.createCenter.asRoute },
    '/shelf': { load: tabPages.shelf.asRoute },
    '/profile': { load: tabPages.profile.asRoute },
  }
