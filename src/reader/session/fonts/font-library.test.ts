/*
 * Drives ReaderFontLibrary with an in-memory file store, a mocked register function and a download
 * stub that serves bytes by address from a mutable map. Each call of library() builds a fresh
 * instance over the same store, so a second call within a test acts as a restart: what it still
 * knows came from the files. Tests empty or spoil the map to play a missing or wrong host. The
 * setup before each test renews mocks, store and map, so nothing carries over.
 */
import { effect } from '@preact/signals'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { sha256Hex } from '../../../core/digest'
import { Failure } from '../../../platform/failure'
import type { FileStore } from '../../../platform/file-store'
import { memoryFileStore } from '../../../platform/memory-file-store'
import { ReaderFontLibrary } from './font-library'
import { ReaderFont } from './reader-font'

const catalogAddress = 'https://fonts.example/fonts/catalog-v1.json'
/** Begins as a typeface does; nobody draws with it here. */
const file = Uint8Array.from({ length: 400 }, (_, place) => (place === 1 ? 1 : place > 3 ? place % 251 : 0))
/**
 * By default digest and length are reckoned from the bytes above, so the entry passes
 * verification; an override breaks or changes one field.
 */
const font = (fields: Partial<ReaderFont> = {}): ReaderFont => ({
  id: 'river',
  name: 'River',
  languages: ['en', 'zh'],
  url: 'https://fonts.example/river.ttf',
  sha256: sha256Hex(file),
  bytes: file.length,
  ...fields,
})

/** What the host has. */
let host: Record<string, Uint8Array<ArrayBuffer> | undefined>
let files: FileStore
const register = vi.fn<(family: string, file: Uint8Array) => Promise<void>>()
const fetched = vi.fn<(url: string) => void>()
/**
 * With no digests the two built-in fonts fail the entry check and drop out, leaving only what the
 * catalogue lists.
 */
const library = (digests = {}) =>
  new ReaderFontLibrary({
    catalogAddress,
    digests,
    files,
    register,
    download: async (url, { onBytes }) => {
      fetched(url)
      const found = host[url]
      // It has to be a Failure: makeReady turns only those into false and rethrows anything else.
      if (!found) throw new Failure('404')
      // Reports half the file, 200 of 400 bytes, which the library turns into 50 percent.
      onBytes?.(found.length / 2)
      return found
    },
  })
const offer = (fonts: readonly object[], more: object = {}) => {
  host[catalogAddress] = new TextEncoder().encode(JSON.stringify({ version: 1, fonts, ...more }))
}
const idsFor = (fonts: ReaderFontLibrary, locale: string) => fonts.forLocale(locale, null).map(({ id }) => id)

beforeEach(() => {
  vi.resetAllMocks()
  files = memoryFileStore()
  host = { [font().url]: file }
  offer([font()])
})

describe('the list of fonts', () => {
  it('is what the host offers for a language, also while the host is away', async () => {
    offer([font(), font({ id: 'stone', languages: ['zhHant'] })])
    const fonts = library()
    await fonts.refresh()
    // Falls within a minute of the first success, so it returns without a download.
    await fonts.refresh()
    expect(fetched).toHaveBeenCalledOnce()
    expect([idsFor(fonts, 'en'), idsFor(fonts, 'zh-TW'), idsFor(fonts, 'ja')]).toEqual([
      ['river'],
      ['river', 'stone'],
      [],
    ])
    host = {}
    const later = library()
    // The download fails, but refresh reads the stored catalogue before it tries the host.
    await later.refresh()
    expect(idsFor(later, 'en')).toEqual(['river'])
  })

  it('begins with two that no list has to name, of which a list may bring a newer version', async () => {
    const [older, newer] = ['a'.repeat(64), 'b'.repeat(64)]
    offer([font(), font({ id: 'literata', sha256: newer })])
    const fonts = library({ literata: older, 'lxgw-wenkai': older })
    const digests = () => fonts.forLocale('en', null).map(({ id, sha256 }) => [id, sha256])
    expect(digests()).toEqual([['literata', older]])
    expect(fonts.forLocale('zh-TW', null)[0]?.url).toBe(`https://fonts.example/fonts/lxgw-wenkai/${older}/font.ttf`)
    await fonts.refresh()
    // The catalogue's entry replaces the built-in one of the same id, yet keeps its place at the
    // front.
    expect(digests()).toEqual([
      ['literata', newer],
      ['river', font().sha256],
    ])
  })

  it.each([
    ['another version of it', [font()], { version: 2 }],
    ['two fonts with one name', [font(), font()], {}],
    ['a file on another host', [font({ url: 'https://elsewhere.example/river.ttf' })], {}],
    ['an address without encryption', [font({ url: 'http://fonts.example/river.ttf' })], {}],
    ['a digest in capitals', [font({ sha256: font().sha256.toUpperCase() })], {}],
    ['a file beyond all measure', [font({ bytes: 33_554_433 })], {}],
  ])('is refused as a whole for %s', async (_, offered, more) => {
    // The valid "stone" comes along to show that one bad entry discards the good ones too. The
    // size case is one byte above 32 * 1024 * 1024.
    offer([font({ id: 'stone' }), ...offered], more)
    const fonts = library()
    await fonts.refresh()
    expect(idsFor(fonts, 'en')).toEqual([])
  })
})

describe('a font', () => {
  const key = ReaderFont.keyOf(font())

  it('is fetched once, for whoever asked, and is there after the next start without the host', async () => {
    const fonts = library()
    const percents: (number | null)[] = []
    const stop = effect(() => void percents.push(fonts.stateOf(font()).progress))
    // The second call comes while the first is pending and gets the same promise.
    expect(await Promise.all([fonts.use(font()), fonts.use(font())])).toEqual([true, true])
    stop()
    expect([...new Set(percents)]).toEqual([null, 0, 50])
    expect(fetched).toHaveBeenCalledOnce()
    expect(fonts.stateOf(font())).toEqual({ progress: null, hasFailed: false, isOnDevice: true })
    expect([fonts.active(key, 'en')?.id, fonts.active(key, 'ja')]).toEqual(['river', null])

    host = {}
    const later = library()
    expect(await later.restore(key)).toBe(true)
    expect(register).toHaveBeenLastCalledWith(ReaderFont.familyOf(font()), file)
  })

  it('is never fetched unasked', async () => {
    expect(await library().restore(key)).toBe(false)
    expect(fetched).not.toHaveBeenCalled()
  })

  it.each([
    ['is no longer to be had', () => delete host[font().url]],
    ['is another file than it should be', () => Object.assign(host, { [font().url]: file.toReversed() })],
    ['can’t be drawn', () => register.mockRejectedValueOnce(new Failure('no letters'))],
  ])('that %s fails, and can be tried again', async (_, spoil) => {
    // In the drawing case the file is already stored when register rejects, so the retry reads it
    // from the device.
    spoil()
    const fonts = library()
    expect(await fonts.use(font())).toBe(false)
    expect(fonts.stateOf(font())).toMatchObject({ progress: null, hasFailed: true })
    host[font().url] = file
    expect(await fonts.use(font())).toBe(true)
    expect(fonts.stateOf(font()).hasFailed).toBe(false)
  })

  it('that was damaged on the device is fetched anew when it is chosen', async () => {
    await library().use(font())
    // Reversing keeps the length, so the index still lists the font; only the check of the content
    // finds the damage.
    await files.write({ [`${key}/font.ttf`]: file.toReversed() })
    expect(await library().restore(key)).toBe(false)
    expect(await library().use(font())).toBe(true)
    expect(fetched).toHaveBeenCalledTimes(2)
  })
})
