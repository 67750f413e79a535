import { jsonMap } from '../json'
import type { AccountRecord } from './account-record'

/** The book to open again at the next start: a work, or a book of the reader's own. */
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
