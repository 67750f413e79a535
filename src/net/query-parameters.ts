export type QueryParameters = Readonly<Record<string, unknown>>

/** Without absent values and empty texts, so that an unset filter never reaches the server. */
export const queryParams = (parameters: QueryParameters = {}): QueryParameters =>
  Object.fromEntries(
    Object.entries(parameters).filter(([, value]) => value !== undefined && value !== null && value !== ''),
  )

/** "?" and the parameters, or nothing. A list gives its name once per element. */
export function queryText(parameters: QueryParameters): string {
  const search = new URLSearchParams()
  for (const [name, value] of Object.entries(parameters)) {
    for (const item of Array.isArray(value) ? value : [value]) {
      if (item !== undefined && item !== null) search.append(name, String(item))
    }
  }
  const text = search.toString()
  return text === '' ? '' : `?${text}`
}
