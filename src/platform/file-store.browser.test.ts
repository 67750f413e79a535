import { expect, it } from 'vitest'
import { openFileStore } from './file-store'

it('keeps texts and bytes under paths and knows their sizes', async () => {
  const name = `test-${crypto.randomUUID()}`
  const files = openFileStore(name)
  await files.write({ 'books/a/detail.json': '{"标题":1}', 'books/a/font': new Uint8Array([1, 2, 3]) })
  await files.write({ 'books/b/detail.json': 'b', 'books/a/detail.json': '题' })
  expect(await openFileStore(name).list('books/a/')).toEqual(
    new Map([
      ['books/a/detail.json', 3],
      ['books/a/font', 3],
    ]),
  )
  expect(await files.readText('books/a/detail.json')).toBe('题')
  expect(await files.readBytes('books/a/font')).toEqual(new Uint8Array([1, 2, 3]))
  expect(await files.readText('books/a/font')).toBeNull()
  expect(await files.readTexts('books/a/')).toEqual(new Map([['books/a/detail.json', '题']]))
  await files.removeAll('books/a/')
  expect([await files.readText('books/a/detail.json'), [...(await files.list()).keys()]]).toEqual([
    null,
    ['books/b/detail.json'],
  ])
  await files.remove('books/b/detail.json')
  expect((await files.list()).size).toBe(0)
})
