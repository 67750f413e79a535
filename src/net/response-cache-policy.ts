/** `swr` answers are shown at once and refreshed quietly; both kinds stand in while the server cannot be reached. */
export type ResponseCacheMode = 'swr' | 'offlineOnly'

export interface ResponseCacheRule {
  readonly pathPattern: string
  readonly mode: ResponseCacheMode
  /** Seconds for which a cached answer needs no refresh. */
  readonly freshFor: number
  /** Seconds for which it may be used at all. */
  readonly staleFor: number
}

const hour = 3600
const day = 24 * hour

const rule = (pathPattern: string, mode: ResponseCacheMode, freshFor: number, staleFor: number): ResponseCacheRule => ({
  pathPattern,
  mode,
  freshFor,
  staleFor,
})

const rules: readonly ResponseCacheRule[] = [
  rule('/api/v1/auth/profile', 'swr', 300, 7 * day),
  rule('/api/v1/auth/me', 'swr', 300, 7 * day),
  rule('/api/v1/reader/bookshelf', 'swr', 60, 7 * day),
  rule('/api/v1/reader/reading-history', 'offlineOnly', 0, 7 * day),
  rule('/api/v1/reader/glance', 'offlineOnly', 0, 7 * day),
  rule('/api/v1/reader/home', 'offlineOnly', 0, 7 * day),
  rule('/api/v1/reader/works/{id}', 'swr', 300, day),
  rule('/api/v1/reader/collections', 'swr', 600, 3 * day),
  rule('/api/v1/reader/collections/{id}', 'swr', 600, 3 * day),
  rule('/api/v1/reader/rankings', 'swr', 600, day),
  rule('/api/v1/reader/catalog/categories', 'swr', 1800, 3 * day),
  rule('/api/v1/reader/search/hot', 'swr', 600, day),
]

function matches({ pathPattern }: ResponseCacheRule, path: string): boolean {
  const pattern = pathPattern.split('/')
  const segments = path.split('/')
  return (
    pattern.length === segments.length &&
    pattern.every((part, index) => (part === '{id}' ? segments[index] !== '' : part === segments[index]))
  )
}

/** Which answers are kept, and for how long. */
export const ResponseCachePolicy = {
  ruleFor: (path: string): ResponseCacheRule | null => rules.find((rule) => matches(rule, path)) ?? null,
}
