import { SafetyTarget, type SafetyTargetType } from '../../api/safety/safety-target'
import { findExisting } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { destination } from '../../navigation/route'
import { requireAccount } from '../guest/guest-gate'
import { AuthLoginRedirect } from '../route-arguments/auth-login-redirect'

const route = '/safety'
/** Only what the server knows can be reported; drafts and submissions carry ids of other kinds. */
const serverId = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i

interface SafetySubject {
  /** Who wrote it, where that is known. */
  readonly authorId?: string | null
  readonly currentUserId?: string | null
}

/** What a "report" control does when it is tapped; none where there is nothing to report, as with one's own words. */
export function openSafetyCallback(
  type: SafetyTargetType,
  targetId: string,
  { authorId, currentUserId = findExisting(localStorageService)?.userId }: SafetySubject = {},
): (() => void) | undefined {
  const target = new SafetyTarget(type, targetId, authorId)
  if (!serverId.test(targetId) || target.isSelfOf(currentUserId ?? null)) return undefined
  return () => {
    if (requireAccount('report', new AuthLoginRedirect(destination(route, target)))) {
      void navigator.push(route, target)
    }
  }
}
