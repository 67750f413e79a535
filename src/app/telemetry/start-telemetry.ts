import { behaviorTracker } from '../../core/behavior'
import { find, provide } from '../../core/registry'
import { httpUtil } from '../../net/http-util'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { openPlatformCache } from '../../platform/key-value-store'
import { AppTelemetryApi } from './app-telemetry-api'
import { BehaviorEventStore } from './behavior-event-store'
import { BehaviorTracker } from './behavior-tracker'

const flushInterval = 30_000

/** From here on `Behavior` is heard. */
export async function startTelemetry(storageNamespace: string): Promise<void> {
  const store = new BehaviorEventStore(await openPlatformCache(`varnel_behavior.${storageNamespace}`))
  const tracker = new BehaviorTracker(new AppTelemetryApi(find(httpUtil)), store)
  provide(behaviorTracker, tracker)
  tracker.start()
  listenToLifecycle(tracker)
  setInterval(() => void tracker.flush(), flushInterval)
}
