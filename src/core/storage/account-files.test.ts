import { expect, it } from 'vitest'
import { memoryFileStore } from '../../platform/memory-file-store'
import { AccountFiles } from './account-files'

it('keeps the files of accounts apart, and erases one account with all it has', async () => {
  let userId = '4'
  const files = new AccountFiles(memoryFileStore(), () => userId)
  const drafts = files.folder('drafts')
  userId = '42'
  await drafts.write({ 'a.json': 'four', 'b/c.json': '4' })
  await files.folder('drafts').write({ 'a.json': 'forty-two' })
  expect([...(await drafts.list())]).toEqual([
    ['a.json', 4],
    ['b/c.json', 1],
  ])
  expect([await files.folder('drafts').readText('a.json'), await files.folder('other').readText('a.json')]).toEqual([
    'forty-two',
    null,
  ])
  await files.erase('4')
  expect([...(await drafts.readTexts(''))]).toEqual([])
  expect(await files.folder('drafts').readText('a.json')).toBe('forty-two')
})

it('takes a folder from all who have left, and nothing else', async () => {
  let userId: string | null = '4'
  const files = new AccountFiles(memoryFileStore(), () => userId)
  const write = (name: string) => files.folder(name).write({ 'a.json': '' })
  await Promise.all([write('library'), write('drafts')])
  userId = '42'
  await write('library')
  await files.removeFromOthers('library')
  const left = (owner: string, name: string) => files.folder(name, owner).list()
  const sizes = await Promise.all([left('4', 'library'), left('4', 'drafts'), left('42', 'library')])
  expect(sizes.map(({ size }) => size)).toEqual([0, 1, 1])
})
