import { computed, signal } from '@preact/signals'
import { PersonalLibraryBook, type PersonalLibraryReadingState } from '../../api/own-books/library-book'
import { readerLibraryApi } from '../../api/own-books/reader-library-api'
import { newUuidIdempotencyKey } from '../../core/idempotency-key'
import { isGuest, presentAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { betterMoment } from '../../platform/better-moment'
import { asFailure } from '../../platform/failure'
import { pageLock } from '../../platform/locks'
import { type LibraryCatalogue, logLibraryFailure } from './library-catalogue'
import { type PersonalLibraryReadingRecord, type ReadingRecords, readingRecords } from './reading-records'

/** Where somebody has come to in a book, as the reader tells it. */
export type PersonalLibraryPlace = Omit<PersonalLibraryReadingRecord, 'clientUpdatedAt' | 'synced'>

/** Between two tries, in milliseconds. */
const pause = 60_000

/**
 * Where the reader stands in each of their books. The device and the server both know it, and the later place counts, so that
 * reading goes on without a network and on other devices.
 */
export class LibraryPlaces {
  private readonly api = find(readerLibraryApi)
  private readonly storage = find(localStorageService)
  private readonly revision = signal(0)
  private readonly onePushAtATime = pageLock()
  private isWaiting = false

  constructor(private readonly catalogue: LibraryCatalogue) {
    catalogue.onForget((bookId, isGone) => bookId !== null && isGone && this.forget(bookId))
  }

  private readonly records = computed(() => {
    presentAccount()
    void this.revision.value
    return this.storage.readRecord(readingRecords)
  })

  readingStateOf = (book: PersonalLibraryBook): PersonalLibraryReadingState | null => {
    const record = this.records.value[book.bookId]
    const told = book.readingState?.clientUpdatedAt
    return record && !(told && record.clientUpdatedAt <= told) ? record : book.readingState
  }

  withLocalReading = (book: PersonalLibraryBook): PersonalLibraryBook => {
    const readingState = this.readingStateOf(book)
    return readingState === book.readingState ? book : PersonalLibraryBook.with(book, { readingState })
  }

  /** Keeps the place on the device, then tells the server. Without an answer it is told again when the line is better. */
  saveReadingState = async (bookId: string, place: PersonalLibraryPlace): Promise<void> => {
    if (isGuest()) return
    const book = this.catalogue.books.peek().get(bookId)
    const previous = (book && this.readingStateOf(book)) ?? this.records.peek()[bookId]
    // Another device's clock may be ahead: the newest place has to have the latest date all the same.
    const time = Math.max(Date.now(), (previous?.clientUpdatedAt?.getTime() ?? 0) + 1)
    const record = { ...place, clientUpdatedAt: new Date(time), synced: false }
    this.change((records) => {
      const other = records[bookId]
      return other && other.clientUpdatedAt > record.clientUpdatedAt ? records : { ...records, [bookId]: record }
    })
    await this.pushReadingStates()
  }

  pushReadingStates = (): Promise<void> =>
    this.onePushAtATime(async () => {
      const isCurrent = this.catalogue.guard()
      for (const bookId of Object.keys(this.records.peek())) {
        const record = this.records.peek()[bookId]
        if (record && !record.synced) await this.push(bookId, record)
        if (!isCurrent()) return
      }
    })

  private async push(bookId: string, record: PersonalLibraryReadingRecord): Promise<void> {
    const isCurrent = this.catalogue.guard()
    try {
      const { applied, readingState } = await this.api.putReadingState(bookId, { ...record, deviceId: this.deviceId })
      if (!isCurrent()) return
      // A place that was saved meanwhile has still to be told.
      this.change((records) =>
        records[bookId]?.clientUpdatedAt.getTime() === record.clientUpdatedAt.getTime()
          ? { ...records, [bookId]: { ...record, synced: true } }
          : records,
      )
      const book = this.catalogue.books.peek().get(bookId)
      // Another device has told a later place.
      if (book && readingState && !applied) this.catalogue.upsert(PersonalLibraryBook.with(book, { readingState }))
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (!isCurrent()) return
      logLibraryFailure('reading-state', failure)
      this.catalogue.absorbAccessError(bookId, failure)
      if (failure.isServerAway) void this.pushLater()
    }
  }

  /** Who stopped reading in a tunnel turns no page that would tell their place. */
  private async pushLater(): Promise<void> {
    if (this.isWaiting) return
    this.isWaiting = true
    await betterMoment(pause)
    this.isWaiting = false
    await this.pushReadingStates()
  }

  private forget(bookId: string): void {
    if (this.records.peek()[bookId]) this.change(({ [bookId]: _gone, ...others }) => others)
  }

  private change(change: (records: ReadingRecords) => ReadingRecords): void {
    this.storage.changeRecord(readingRecords, (records) => {
      const changed = change(records)
      return Object.keys(changed).length > 0 ? changed : null
    })
    this.revision.value++
  }

  private get deviceId(): string {
    const key = 'personal_library.device_id'
    const stored = this.storage.getString(key)
    if (stored) return stored
    const made = newUuidIdempotencyKey()
    this.storage.setString(key, made)
    return made
  }
}
