/**
 * What a feature keeps on the device for each account, as JSON under one key. A feature declares its record beside its
 * own code, as `reader-resume.ts` does, and goes through `LocalStorageService`:
 *
 *     const recentQueries: AccountRecord<readonly string[]> = {
 *       key: 'search.recent_queries',
 *       fromJson: (json) => jsonTrimmedStringList({ json }, 'json'),
 *     }
 *     storage.changeRecord(recentQueries, (queries) => [query, ...queries])
 */
export interface AccountRecord<T> {
  readonly key: string
  /** Reads whatever is stored; `undefined` when nothing is, or when it is no JSON. Never throws. */
  readonly fromJson: (json: unknown) => T
  /** Needed only where the value is not JSON already. */
  readonly toJson?: (value: T) => unknown
}
