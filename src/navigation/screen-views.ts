import { Behavior } from '../core/behavior'
import type { NavigationObserver } from './navigator'

/** "/create-center/drafts" is reported as "create_center.drafts"; what a page was opened with never is. */
export function screenOf(routeName: string): string {
  const path = routeName.slice(1)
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
