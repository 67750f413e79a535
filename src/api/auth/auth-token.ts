import { parseIsoDate } from '../../core/iso-date'
import { type Json, jsonMap, jsonString } from '../../core/json'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { isNearlyOver } from '../../core/usable-auth-token'
import { BackendApiError } from '../../net/backend-api-error'
import { AgeBand } from './age-band'

/** What the server hands out at sign-in, registration and refresh. */
export interface AuthToken {
  readonly userId: string
  readonly ageBand: AgeBand | null
  readonly accountCreated: boolean
  readonly accessToken: string
  readonly expiresAt: Date
  readonly refreshToken: string
  readonly refreshExpiresAt: Date
}

export const AuthToken = {
  /** A session cannot be half there: a missing token or time fails, named for the developer. */
  fromJson(json: Json): AuthToken {
    const user = jsonMap(json, 'user')
    return {
      accessToken: requiredString(json, 'access_token'),
      expiresAt: requiredDate(json, 'expires_at'),
      refreshToken: requiredString(json, 'refresh_token'),
      refreshExpiresAt: requiredDate(json, 'refresh_expires_at'),
      userId: jsonString(user, 'user_id'),
      ageBand: AgeBand.tryParse(user.age_band),
      accountCreated: json.account_created === true,
    }
  },
}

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
