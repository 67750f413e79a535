// For unit tests: open readers on a device of their own, with a layout that needs no typeface.

import { setMaxListeners } from 'node:events'
import { vi } from 'vitest'

vi.mock('../engine/layout/browser-text-layout', async () => {
  const { fixedAdvanceLayout } = await import('../engine/layout/fixed-advance-layout')
  return { browserTextLayout: fixedAdvanceLayout }
})

import { ReaderContentCache, readerContentCache } from '../../api/reader/reader-content-cache'
import { PersonalLibraryReaderArgs } from '../../common/route-arguments/personal-library-reader-args'
import { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { startTestDevice } from '../../common/test-device'
import { provide } from '../../core/registry'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import type { PageController } from '../../navigation/page-controller'
import type { PageFiles } from '../../navigation/route'
import type { FileStore } from '../../platform/file-store'
import { memoryFileStore } from '../../platform/memory-file-store'
import { testMetrics } from '../engine/pagination/test-chapter'
import { PersonalLibraryReaderController } from './own-books/personal-library-reader-controller'
import { ReaderController } from './reader-controller'

type Fetch = (request: Request) => Promise<Response>

/** What a page has of its browser here: nobody looks, so that layout doesn't wait for frames. */
const stillPage = Object.assign(new EventTarget(), {
  hidden: true,
  fonts: { size: 0, check: () => true, load: async () => [], ready: Promise.resolve(), addEventListener: () => {} },
})

setMaxListeners(0, stillPage)

/** The reader comes back to the app. */
export function comeBack(): void {
  stillPage.hidden = false
  stillPage.dispatchEvent(new Event('visibilitychange'))
  stillPage.hidden = true
}

/** Those of earlier tests must not ask for services of the next one. */
const opened: PageController[] = []

export async function startReaderDevice(
  fetch: Fetch,
  files: FileStore = memoryFileStore(),
  pages: Partial<PageFiles> = {},
) {
  await Promise.all(opened.splice(0).map(closeReader))
  vi.stubGlobal('document', stillPage)
  const storage: LocalStorageService = await startTestDevice(fetch, pages)
  provide(readerContentCache, new ReaderContentCache(files, () => storage.userId))
  return storage
}

/** A reader whose pages hold five lines of ten ideographs. */
export function openReader(workId: string, options: ReaderRouteArgs['options'] = {}): ReaderController {
  const reader = new ReaderController(new ReaderRouteArgs(workId, options))
  opened.push(reader)
  reader.core.pages.updateMetrics(testMetrics())
  return reader
}

/** The same for a book that the reader has brought. */
export function openOwnReader(
  bookId: string,
  options: PersonalLibraryReaderArgs['options'] = {},
): PersonalLibraryReaderController {
  const reader = new PersonalLibraryReaderController(new PersonalLibraryReaderArgs(bookId, options))
  opened.push(reader)
  reader.core.pages.updateMetrics(testMetrics())
  return reader
}

/** Leaves the reader, and lets what it has to say to the server arrive. */
export async function closeReader(reader: PageController): Promise<void> {
  reader.close()
  await new Promise((resolve) => setTimeout(resolve, 50))
}

export const until = (assert: () => void) => vi.waitFor(assert, { timeout: 30_000, interval: 5 })
