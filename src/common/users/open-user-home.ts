import { findExisting } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { UserHomeArgs } from '../route-arguments/people-routes'

/** What a tap on somebody's face or name does; nothing for nobody and for the reader's own. */
export function openUserHomeCallback(userId: string | null): (() => void) | undefined {
  const id = userId?.trim()
  if (!id || id === findExisting(localStorageService)?.userId) return undefined
  return () => void navigator.push('/user-home', new UserHomeArgs(id))
}
