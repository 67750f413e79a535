import type { RoutesOf } from '../../navigation/route'
import { placeholder } from './placeholder'

export const exploreRoutes: RoutesOf<'/explore/work-list' | '/explore/rankings' | '/home/search'> = {
  '/explore/work-list': { load: () => import('../../pages/explore/work-list-page'), guests: true },
  '/explore/rankings': { load: () => import('../../pages/explore/rankings-page'), guests: true },
  '/home/search': { ...placeholder, guests: true },
}
