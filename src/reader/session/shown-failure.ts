import { BackendApiError } from '../../net/backend-api-error'
import type { Failure } from '../../platform/failure'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { textNow } from '../../text/use-text'

/** Some answers carry a code where the message should be; readers get our own words then. */
export function shownFailure(failure: Failure): Failure {
  if (!(failure instanceof BackendApiError) || !failure.isRateLimited) return failure
  const { message, messageKey, code, requestId, payload } = failure
  if (messageKey && message.trim() !== '' && message !== messageKey && message !== code) return failure
  return new BackendApiError({
    code: 'rate_limited',
    httpStatus: 429,
    message: textNow(PersonalLibraryText).actionFailed,
    requestId,
    payload,
  })
}
