import { signal } from '@preact/signals'
import { expect, it, vi } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer } from '../../../server/local-server'
import { sha256Hex } from '../../core/digest'
import { provide } from '../../core/registry'
import { memoryFileStore } from '../../platform/memory-file-store'
import { VarnelWebDeferredFonts } from '../../ui/type/deferred-fonts'
import { ReaderReadingOptions } from '../look/reading-options'
import { saveReaderReadingOptions } from '../look/reading-options-storage'
import { ReaderFontLibrary, readerFontLibrary } from './fonts/font-library'
import { ReaderFont } from './fonts/reader-font'
import { closeReader, openReader, startReaderDevice, until } from './test-reader'

const file = new Uint8Array([0, 1, 0, 0, 5, 6, 7, 8, 9, 10, 11, 12])
const font: ReaderFont = {
  id: 'river',
  name: 'River',
  languages: ['zh'],
  url: 'https://fonts.example/river.ttf',
  sha256: sha256Hex(file),
  bytes: file.length,
}
const bookIn = (wanted: string) =>
  works().find(({ access, language, translations }) => access === 'free' && language === wanted && !translations)!

it('sets a text in the typeface that was chosen before, where it has letters for it', async () => {
  const storage = await startReaderDevice(createLocalServer().fetch)
  const options = ReaderReadingOptions.with(ReaderReadingOptions.defaults, {
    downloadedFontKey: ReaderFont.keyOf(font),
  })
  saveReaderReadingOptions(storage, options)
  const library = new ReaderFontLibrary({
    catalogAddress: '',
    files: memoryFileStore(),
    download: async () => file,
    register: async () => {},
  })
  await library.use(font)
  provide(readerFontLibrary, library)

  for (const [language, family] of [
    ['zh-Hans', ReaderFont.familyOf(font)],
    ['en', null],
  ] as const) {
    const reader = openReader(bookIn(language).id)
    await until(() => expect(reader.core.pages.position.value).not.toBe(null))
    expect(reader.core.pages.layout.downloadedFamily.value).toBe(family)
    await closeReader(reader)
  }
})

it('lays a text out again when letters arrive that were late', async () => {
  const arrivals = signal(0)
  vi.spyOn(VarnelWebDeferredFonts, 'arrivals', 'get').mockReturnValue(arrivals)
  vi.spyOn(VarnelWebDeferredFonts, 'ensureForLocaleTag').mockResolvedValue(false)
  await startReaderDevice(createLocalServer().fetch)
  const reader = openReader(bookIn('en').id)
  const pages = () => reader.core.pages.chapters.value[0]?.pages
  await until(() => expect(pages()?.at(-1)?.isChapterEnd).toBe(true))
  const inStandIn = pages()
  arrivals.value++
  await until(() => expect(pages()).not.toBe(inStandIn))
  await closeReader(reader)
})
