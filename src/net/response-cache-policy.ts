/** Kept answers are shown at once and refreshed quietly; they also stand in while the server can't be reached. */
export interface ResponseCacheRule {
  readonly pathPattern: string
  /** Seconds for which a kept answer needs no refresh. */
  readonly freshFor: number
  /** Seconds for which it may be used at all. */
  readonly staleFor: number
  /** The largest answer that is kept, in bytes. */
  readonly mostBytes: number
  /** How many pages are kept behind the first one; unless said otherwise, all. */
  readonly mostPages?: number
}

const hour = 3600
const day = 24 * hour

export const usualBytes = 512 * 1024

const rule = (
  pathPattern: string,
  freshFor: number,
  staleFor: number,
  limits: Partial<ResponseCacheRule> = {},
): ResponseCacheRule => ({ pathPattern, freshFor, staleFor, mostBytes: usualBytes, ...limits })

const rules: readonly ResponseCacheRule[] = [
  rule('/api/v1/auth/profile', 300, 7 * day),
  rule('/api/v1/auth/me', 300, 7 * day),
  // It comes as one answer, which has outgrown the usual limit with some 600 works.
  rule('/api/v1/reader/bookshelf', 60, 7 * day, { mostBytes: 16 * usualBytes }),
  rule('/api/v1/reader/reading-history', 0, 7 * day),
  rule('/api/v1/reader/glance', 0, 7 * day),
  // It never ends, and each answer leads on to pages of its own.
  rule('/api/v1/reader/home', 0, 7 * day, { mostPages: 4 }),
  rule('/api/v1/reader/works/{id}', 300, day),
  // Authors write on without a line.
  rule('/api/v1/author/works', 0, 7 * day),
  rule('/api/v1/author/works/{id}', 0, 7 * day),
  rule('/api/v1/reader/collections', 600, 3 * day),
  // The reader's own lists change with what they do, on pages that know nothing of these addresses.
  rule('/api/v1/reader/collections/mine', 0, 3 * day),
  rule('/api/v1/reader/collections/subscriptions', 0, 3 * day),
  rule('/api/v1/reader/collections/{id}', 600, 3 * day),
  rule('/api/v1/reader/rankings', 600, day),
  rule('/api/v1/reader/catalog/categories', 1800, 3 * day),
  rule('/api/v1/reader/search/hot', 600, day),
  // By them works, editions and settings name their languages.
  rule('/api/v1/i18n/languages', 1800, 7 * day),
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
