import { VarnelErrorText } from '../text/groups/app/error-text'
import { textNow } from '../text/use-text'
import { BackendApiError } from './backend-api-error'

/**
 * Builds a request path whose ids are contained in their segment: apiPath`/api/v1/reader/works/${workId}`. Address
 * parsers collapse "." and ".." even when they are encoded, and an empty id names the parent resource; such an id never
 * reaches the server.
 */
export function apiPath(segments: TemplateStringsArray, ...ids: readonly (string | number)[]): string {
  return String.raw(
    { raw: segments },
    ...ids.map((id) => {
      const text = String(id)
      if (text === '' || text === '.' || text === '..') {
        throw new BackendApiError({ code: 'bad_request', message: textNow(VarnelErrorText).requestFailed })
      }
      return encodeURIComponent(text)
    }),
  )
}
