import type { RoutesOf } from '../../navigation/route'

export const exploreRoutes: RoutesOf<'/explore/work-list' | '/explore/rankings' | '/home/search'> = {
  '/explore/work-list': { load: () => import('../../pages/explore/work-list-page'), guests: true },
  '/explore/rankings': { load: () => import('../../pages/explore/rankings-page'), guests: true },
  // From the side where its button stands.
  '/home/search': { load: () => import('../../pages/search/search-page'), guests: true, transition: 'mirrored' },
}
