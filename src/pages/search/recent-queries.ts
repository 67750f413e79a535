import { computed, signal } from '@preact/signals'
import { jsonTrimmedStringList } from '../../core/json'
import { presentAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import type { AccountRecord } from '../../core/storage/account-record'
import { localStorageService } from '../../core/storage/local-storage-service'

const record: AccountRecord<readonly string[]> = {
  key: 'search.recent_queries',
  fromJson: (json) => jsonTrimmedStringList({ json }, 'json'),
}

const mostQueries = 10

/** What the present account has looked for on this device, the newest first. */
export class RecentQueries {
  private readonly storage = find(localStorageService)
  private readonly revision = signal(0)

  readonly all = computed(() => {
    presentAccount()
    void this.revision.value
    return this.storage.readRecord(record)
  })

  add(query: string): void {
    const others = (queries: readonly string[]) => queries.filter((it) => it !== query)
    this.storage.changeRecord(record, (queries) => [query, ...others(queries)].slice(0, mostQueries))
    this.revision.value++
  }

  clear(): void {
    this.storage.writeRecord(record, null)
    this.revision.value++
  }
}
