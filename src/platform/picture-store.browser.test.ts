import { afterEach, expect, it } from 'vitest'
import { PictureFailure, PictureStore } from './picture-store'

const picture = new URL('/assets/images/shelf_oak.png', location.href).href
const missing = 'http://localhost:9/none.png'

afterEach(async () => {
  for (const name of await caches.keys()) await caches.delete(name)
})

it('keeps a copy for one account and shows it to no other', async () => {
  const mine = new PictureStore('a')
  await mine.keep(picture)
  expect((await mine.find(picture))?.type).toBe('image/png')
  expect(await new PictureStore('b').find(picture)).toBeNull()
})

it('says when a picture can be read nowhere, and lets one pass that was only to be kept', async () => {
  const store = new PictureStore('a')
  await expect(store.load(missing)).rejects.toThrow(PictureFailure)
  await store.keep(missing)
  expect(await store.find(missing)).toBeNull()
})
