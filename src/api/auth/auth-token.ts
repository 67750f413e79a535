import { parseIsoDate } from '../../core/iso-date'
import type { Json } from '../../core/json'
import { flag, type ModelOf, model, object, text } from '../../core/model'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { isNearlyOver } from '../../core/usable-auth-token'
import { BackendApiError } from '../../net/backend-api-error'
import { ageBandIn } from './age-band'

/**
 * What the server hands out at sign-in, registration and refresh. A session cannot be half there: a missing token or time
 * fails, named for the developer.
 */
export const AuthToken = model({
  accessToken: (map) => requiredString(map, 'access_token'),
  expiresAt: (map) => requiredDate(map, 'expires_at'),
  refreshToken: (map) => requiredString(map, 'refresh_token'),
  refreshExpiresAt: (map) => requiredDate(map, 'refresh_expires_at'),
  userId: object('user', text('user_id')),
  ageBand: object('user', ageBandIn),
  accountCreated: flag('account_created'),
})
export interface AuthToken extends ModelOf<typeof AuthToken> {}

export const saveAuthTokenFrom = (storage: LocalStorageService, token: AuthToken): void =>
  storage.saveAuthToken({
    userId: token.userId,
    accessToken: token.accessToken,
    expiresAt: credibleExpiry(token.expiresAt),
    refreshToken: token.refreshToken,
    refreshExpiresAt: credibleExpiry(token.refreshExpiresAt),
  })

/**
 * Empty for a new token that is over or nearly so by this device's clock: the clock is wrong then, and would sign the
 * reader out at once. Without an expiry the token serves until the server refuses it.
 */
const credibleExpiry = (expiresAt: Date) => (isNearlyOver(expiresAt) ? '' : expiresAt.toISOString())

const malformed = (message: string) => new BackendApiError({ code: 'unknown_error', message })

function requiredString(json: Json, key: string): string {
  const value = json[key]
  if (typeof value !== 'string' || value === '') throw malformed(`响应缺少 ${key}`)
  return value
}

function requiredDate(json: Json, key: string): Date {
  const date = parseIsoDate(requiredString(json, key))
  if (!date) throw malformed(`响应字段 ${key} 格式无效`)
  return date
}
