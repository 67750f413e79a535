import type { LocalStorageService } from '../core/storage/local-storage-service'
import { TransportFailure } from '../platform/http-transport'

/** Gets new tokens for the stored session; false when there is none to refresh. Fetched only for those whose tokens are over. */
export async function refreshSession(storage: LocalStorageService): Promise<boolean> {
  if (!storage.hasStoredSession) return false
  // Another tab may have got new tokens by the time the code is here.
  const { sessionIdentity, refreshToken } = storage
  const { refreshStoredSession } = await import('../api/auth/refresh-stored-session').catch((cause) => {
    throw new TransportFailure('connection', { cause })
  })
  return refreshStoredSession(storage, { sessionIdentity, refreshToken })
}
