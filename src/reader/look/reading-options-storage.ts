import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { parseStoredJson } from '../../core/storage/stored-json'
import { ReaderReadingOptions } from './reading-options'

const key = 'reader.reading_options'

/** The reader's settings, the same for every account on the device. */
export const readerReadingOptions = (storage: LocalStorageService): ReaderReadingOptions =>
  ReaderReadingOptions.fromJson(parseStoredJson(storage.getString(key)))

export const saveReaderReadingOptions = (storage: LocalStorageService, options: ReaderReadingOptions): void =>
  storage.setString(key, JSON.stringify(ReaderReadingOptions.toJson(options)))
