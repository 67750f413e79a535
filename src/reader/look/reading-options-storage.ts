import { signal } from '@preact/signals'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { parseStoredJson } from '../../core/storage/stored-json'
import { ReaderReadingOptions } from './reading-options'

const key = 'reader.reading_options'
const saves = signal(0)

/** The reader's settings, the same for every account on the device. Read by what is drawn, they are followed. */
export function readerReadingOptions(storage: LocalStorageService): ReaderReadingOptions {
  saves.value
  return ReaderReadingOptions.fromJson(parseStoredJson(storage.getString(key)))
}

export function saveReaderReadingOptions(storage: LocalStorageService, options: ReaderReadingOptions): void {
  storage.setString(key, JSON.stringify(ReaderReadingOptions.toJson(options)))
  saves.value++
}
