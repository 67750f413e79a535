import { BackendApiError } from '../../net/backend-api-error'
import type { Failure } from '../../platform/failure'
import { VarnelReaderText } from '../../text/groups/reader/reader-text'
import { textNow } from '../../text/use-text'

/** What a server answers that doesn't let this reader in, or not any more. */
const refusals: readonly (number | null)[] = [401, 403, 404, 451]

/** For what the server sent but this reader may not see, and for what it doesn't have. */
export const denied = (code: 'access_denied' | 'not_found' = 'access_denied'): BackendApiError =>
  new BackendApiError({
    code,
    message: textNow(VarnelReaderText).accessDenied,
    httpStatus: code === 'not_found' ? 404 : null,
  })

export const isAccessDenied = (failure: Failure): boolean =>
  failure instanceof BackendApiError && refusals.includes(failure.httpStatus)

/** Not for this reader, whoever signs in again: nothing of it stays on the device. */
export const isDenial = (failure: Failure): boolean =>
  failure instanceof BackendApiError &&
  ((failure.httpStatus !== 401 && isAccessDenied(failure)) || failure.code === 'access_denied')
