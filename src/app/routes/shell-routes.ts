import type { RoutesOf } from '../../navigation/route'
import splashPage from '../splash/splash-page'

const shell = { load: () => import('../shell/application-page') }

/** A tab's route opens the shell with that tab in front, as the guard knows. */
export const shellRoutes: RoutesOf<'/' | '/splash' | '/home' | '/explore' | '/create-center' | '/shelf' | '/profile'> =
  {
    '/': { ...shell, guests: true },
    '/splash': { load: async () => ({ default: splashPage }), guests: true, transition: 'none' },
    '/home': { ...shell, guests: true },
    '/explore': { ...shell, guests: true },
    '/create-center': shell,
    '/shelf': shell,
    '/profile': shell,
  }
