import { viewMode } from '../../api/own-books/library-book'
import { isJsonObject, jsonMap } from '../../core/json'
import { date, double, flag, int, type ModelOf, model, text, textOrNull } from '../../core/model'
import { modelJson } from '../../core/model-json'
import type { AccountRecord } from '../../core/storage/account-record'

const Stored = model({
  unitId: text('unit_id'),
  offset: (map) => Math.max(0, int('offset')(map)),
  progressRatio: (map) => Math.min(Math.max(double('progress_ratio')(map), 0), 1),
  viewMode: (map) => viewMode('view_mode')({ view_mode: 'source', ...map }),
  viewLocale: textOrNull('view_locale'),
  clientUpdatedAt: date('client_updated_at'),
  /** Whether the server has been told. */
  synced: flag('synced'),
})

/** Where somebody stood in a book of their own when they last read it on this device. */
export interface PersonalLibraryReadingRecord extends ModelOf<typeof Stored> {
  readonly clientUpdatedAt: Date
}

/** By the id of the book. */
export type ReadingRecords = Readonly<Record<string, PersonalLibraryReadingRecord>>

const isPlace = (record: ModelOf<typeof Stored>): record is PersonalLibraryReadingRecord =>
  record.unitId !== '' && record.clientUpdatedAt !== null

export const readingRecords: AccountRecord<ReadingRecords> = {
  key: 'personal_library.reading_records',
  fromJson: (json) =>
    Object.fromEntries(
      Object.entries(jsonMap(json)).flatMap(([bookId, entry]) => {
        const record = isJsonObject(entry) ? Stored(entry) : null
        return record && isPlace(record) ? [[bookId, record]] : []
      }),
    ),
  toJson: (records) => Object.fromEntries(Object.entries(records).map(([bookId, it]) => [bookId, modelJson(it)])),
}
