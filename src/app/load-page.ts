import type { PageFile, PageFiles, RouteArguments, RouteName } from '../navigation/route'
import splashPage from './splash/splash-page'

/** What every start opens. */
const firstFiles: Partial<PageFiles> = {
  '/splash': async () => ({ default: splashPage }),
  '/': () => import('./shell/application-page'),
  '/home': () => import('../pages/home/home-page'),
}

/** Fetches the code of a page. */
export async function loadPage<Name extends RouteName>(name: Name): ReturnType<PageFile<RouteArguments[Name]>> {
  const files: Partial<PageFiles> = name in firstFiles ? firstFiles : (await import('./page-files')).pageFiles
  return files[name]!()
}
