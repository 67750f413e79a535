import { jsonMap } from '../json'
import type { AccountRecord } from './account-record'

/** The reader to open again at the next start: a work's, or that of a book in the personal library. */
export interface ReaderResume {
  readonly id: string
  readonly personal: boolean
}

export const readerResume: AccountRecord<ReaderResume | null> = {
  key: 'reader.resume',
  fromJson(json) {
    const { id, personal } = jsonMap(json)
    return typeof id === 'string' && id !== '' && typeof personal === 'boolean' ? { id, personal } : null
  },
}
