import { findExisting } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { UserHomeArgs } from '../route-arguments/people-routes'

/** What a tap on somebody's face or name does; nothing for nobody. Readers see their own home as others do. */
export function openUserHomeCallback(userId: string | null): (() => void) | undefined {
  const id = userId?.trim()
  return id ? () => void navigator.push('/user-home', new UserHomeArgs(id)) : undefined
}

/** The same beside what readers say to each other, where nobody looks for themselves. */
export const openSpeakerHomeCallback = (userId: string): (() => void) | undefined =>
  userId.trim() === findExisting(localStorageService)?.userId ? undefined : openUserHomeCallback(userId)
