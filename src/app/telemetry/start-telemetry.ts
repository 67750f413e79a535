import { Behavior, behaviorTracker } from '../../core/behavior'
import { find, provide } from '../../core/registry'
import { type NavigationObserver, navigator } from '../../navigation/navigator'
import { httpUtil } from '../../net/http-util'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { openPlatformCache } from '../../platform/key-value-store'
import { AppTelemetryApi } from './app-telemetry-api'
import { BehaviorEventStore } from './behavior-event-store'
import { BehaviorTracker } from './behavior-tracker'

const flushInterval = 30_000

/** "/create-center/drafts" is reported as "create_center.drafts"; what a page was opened with never is. */
function screenOf(routeName: string): string {
  const path = routeName.slice(1)
  return path === '' ? 'main' : path.replaceAll('/', '.').replaceAll('-', '_').slice(0, 64)
}

/** Reports every change of the page in front. */
const screenViews: NavigationObserver = {
  shown(entry, other) {
    if (entry.kind !== 'page') return
    const properties = other ? { referrer: screenOf(other.name) } : {}
    Behavior.track('screen_view', { screen: screenOf(entry.name), properties })
  },
}

/** From here on `Behavior` is heard. */
export async function startTelemetry(storageNamespace: string): Promise<void> {
  let isUnread = false
  const kept = await openPlatformCache(`varnel_behavior.${storageNamespace}`, () => {
    isUnread = true
  })
  // Perhaps the reader has said there that they don't want it.
  if (isUnread) return
  const store = new BehaviorEventStore(kept)
  const tracker = new BehaviorTracker(new AppTelemetryApi(find(httpUtil)), store)
  provide(behaviorTracker, tracker)
  tracker.start()
  listenToLifecycle(tracker)
  navigator.observe(screenViews)
  setInterval(() => void tracker.flush(), flushInterval)
}
