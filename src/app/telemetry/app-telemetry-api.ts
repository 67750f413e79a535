import type { Json } from '../../core/json'
import { ApiClient, asMap } from '../../net/api-client'
import { HttpAuthMode } from '../../net/http-auth-mode'

export interface BehaviorBatch {
  readonly sessionId: string
  readonly deviceId: string
  readonly events: readonly Json[]
}

export class AppTelemetryApi extends ApiClient {
  /** Whether the server wants to hear of events at all. */
  send({ sessionId, deviceId, events }: BehaviorBatch): Promise<boolean> {
    const data = { session_id: sessionId, device_id: deviceId, sent_at: new Date().toISOString(), events }
    // Events are often sent while the page closes.
    const options = { authMode: HttpAuthMode.optionalToken, data, keepalive: true }
    return this.request(
      (http) => http.post('/api/v1/reader/telemetry/events', options),
      (answer) => asMap(answer).enabled === true,
    )
  }
}
