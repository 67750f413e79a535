import { Behavior } from '../core/behavior'
import type { NavigationObserver } from './navigator'

/** "/create-center/drafts?x=1" is reported as "create_center.drafts"; ids in a query never are. */
export function screenOf(routeName: string): string {
  const path = routeName.split('?')[0]!.replace(/^\//, '')
  return path === '' ? 'main' : path.replaceAll('/', '.').replaceAll('-', '_').slice(0, 64)
}

/** Reports every change of the page in front. */
export const screenViews: NavigationObserver = {
  shown(entry, other) {
    if (entry.kind !== 'page') return
    const properties = other ? { referrer: screenOf(other.name) } : {}
    Behavior.track('screen_view', { screen: screenOf(entry.name), properties })
  },
}
