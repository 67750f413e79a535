import type { HttpOptions } from './http-options'
import type { QueryParameters } from './query-parameters'

/** A guest has no account that would tell the server in which language to answer, so reads for readers name it. */
export function anonymousQuery(
  { anonymousContentLocaleProvider }: HttpOptions,
  method: string,
  path: string,
  query: QueryParameters,
): QueryParameters {
  const isReaderRead = method === 'GET' && path.startsWith('/api/v1/reader/') && !path.includes('/essay')
  const locale = isReaderRead && String(query.locale ?? '') === '' ? anonymousContentLocaleProvider?.() : null
  return locale ? { ...query, locale } : query
}
