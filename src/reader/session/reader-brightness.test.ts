import { beforeEach, expect, it, vi } from 'vitest'
import { provide } from '../../core/registry'
import { LocalStorageService, localStorageService } from '../../core/storage/local-storage-service'
import { memoryDevice } from '../../core/storage/memory-device'
import { Failure } from '../../platform/failure'
import { BrightnessStack, ReaderBrightness } from './reader-brightness'

/** What the phone's own setting is; null while our readers have set another. */
const system = 0.4
let ours: number | null
const screen = {
  system: async () => system,
  set: vi.fn<(brightness: number) => Promise<void>>(),
  reset: async () => {
    ours = null
  },
}
let stack: BrightnessStack
let storage: LocalStorageService
beforeEach(async () => {
  ours = null
  screen.set.mockReset().mockImplementation(async (brightness) => {
    ours = brightness
  })
  stack = new BrightnessStack(screen)
  storage = provide(localStorageService, await LocalStorageService.open(memoryDevice(), 'beta.test'))
})

/** A reader once it knows how bright the screen is. */
async function openReader() {
  const reader = new ReaderBrightness(stack)
  await vi.waitFor(() => expect(reader.value.value).not.toBe(null))
  return reader
}

it('begins with what the device has set, and keeps what the reader wants', async () => {
  const reader = await openReader()
  expect(reader.value.value).toBe(system)
  await reader.set(1.7)
  expect([ours, reader.value.value, storage.readerBrightness]).toEqual([1, 1, 1])
  reader.close()
  await vi.waitFor(() => expect(ours).toBe(null))
  expect((await openReader()).value.value).toBe(1)
})

it('gives the reader below its own brightness back', async () => {
  const below = await openReader()
  await below.set(0.3)
  storage.saveReaderBrightness(0.8)
  const above = await openReader()
  expect(ours).toBe(0.8)
  above.close()
  await vi.waitFor(() => expect(ours).toBe(0.3))
})

it('says when the device refuses, and keeps nothing of it', async () => {
  const reader = await openReader()
  vi.spyOn(console, 'warn').mockImplementationOnce(() => {})
  screen.set.mockRejectedValueOnce(new Failure('no'))
  await reader.set(0.9)
  expect([reader.value.value, storage.readerBrightness]).toEqual([null, null])
})

it('has nothing to set in a browser', async () => {
  const reader = new ReaderBrightness(new BrightnessStack(null))
  await reader.set(0.9)
  expect([reader.value.value, storage.readerBrightness]).toEqual([null, null])
})
