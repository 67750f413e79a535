import { beforeEach, expect, it, vi } from 'vitest'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { BooklistDetailArgs, CollectionManageArgs } from '../../common/route-arguments/booklist-routes'
import { blankPage, inNoTime, openTestPage, signInTestReader, startTestDevice } from '../../common/test-device'
import { navigator } from '../../navigation/navigator'
import type { CollectionManageController } from './collection-manage-controller'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const route = '/shelf/collection-manage'
let server: LocalServer

beforeEach(async () => {
  server = createLocalServer()
  const pages = { [route]: () => import('./collection-manage-page'), '/booklist-detail': blankPage }
  await signInTestReader(await startTestDevice(server.fetch, pages))
})

const listNamed = (title: string) => server.state.booklists().find((list) => list.title === title)!

async function openToEdit(title: string, pickFirstBook = false) {
  const args = new CollectionManageArgs(listNamed(title).id, pickFirstBook)
  const controller = await openTestPage<CollectionManageController>(route, args)
  await vi.waitFor(() => expect(controller.isLoading.value || !controller.shelf.hasLoaded.value).toBe(false))
  return controller
}

it('makes a booklist of books from the shelf, and leads to it', async () => {
  const controller = await openTestPage<CollectionManageController>(route)
  await controller.shelf.ensureLoaded()
  const [first, second] = controller.shelf.works.value
  for (const book of [first!, second!, first!]) controller.toggleBook(book)
  for (const title of ['  ', 'a'.repeat(101)]) {
    controller.title.value = title
    expect(await controller.save()).toBe(false)
  }
  controller.title.value = ' For the train '
  server.next('/api/v1/reader/booklists', { drop: 'answer' })
  expect(await controller.save()).toBe(true)
  expect(server.state.booklists().filter((list) => list.title === 'For the train')).toHaveLength(1)
  const made = listNamed('For the train')
  expect(made.books.map(({ workId }) => workId)).toEqual([second!.workId])
  expect(navigator.topPage.peek()?.args).toEqual(new BooklistDetailArgs(made.id))
})

it('makes a booklist once, also while nobody can say whether it is there already', async () => {
  const controller = await openTestPage<CollectionManageController>(route)
  controller.title.value = 'For the train'
  const own = '/api/v1/reader/collections/mine'
  server.next(own, {})
  server.next('/api/v1/reader/booklists', { drop: 'answer' })
  server.next(own, { drop: 'request', times: 4 })
  const ends = [await inNoTime(controller.save), await inNoTime(controller.save), await controller.save()]
  expect(ends).toEqual([false, false, true])
  expect(server.state.booklists().filter((list) => list.title === 'For the train')).toHaveLength(1)
})

it('makes one booklist, also where its title is changed after a lost answer', async () => {
  const controller = await openTestPage<CollectionManageController>(route)
  controller.title.value = 'For the train'
  const own = '/api/v1/reader/collections/mine'
  const before = server.state.booklists().length
  server.next(own, {})
  server.next('/api/v1/reader/booklists', { drop: 'answer' })
  server.next(own, { drop: 'request', times: 2 })
  await inNoTime(controller.save)
  controller.title.value = 'For the plane'
  server.next(`/api/v1/reader/collections/${listNamed('For the train').id}`, { drop: 'request' })
  const ends = [await controller.save(), await controller.save(), await controller.save()]
  expect([ends, server.state.booklists().length - before]).toEqual([[false, false, true], 1])
  expect(navigator.topPage.peek()?.args).toEqual(new BooklistDetailArgs(listNamed('For the plane').id))
})

it('takes back what may have arrived without an answer', async () => {
  const { id, title, tags, books } = listNamed('校样里舍不得改的书')
  const controller = await openToEdit(title)
  const book = controller.shelf.works.value.find(({ workId }) => !controller.isChosen(workId))!
  const change = (name: string) => {
    controller.title.value = name
    controller.toggleBook(book)
    controller.toggleGenre('wrong')
  }
  change('Wrong')
  server.next(`/api/v1/reader/collections/${id}`, {})
  server.next(`/api/v1/reader/collections/${id}`, { drop: 'answer', times: 8 })
  expect([await inNoTime(controller.save), listNamed('Wrong').tags]).toEqual([false, [...tags, 'wrong']])
  server.recover()
  change(title)
  expect(await controller.save()).toBe(true)
  expect(listNamed(title)).toMatchObject({ id, tags, books })
})

it('changes the order, and sends tags only when they were changed', async () => {
  const title = '校样里舍不得改的书'
  const before = listNamed(title)
  const controller = await openToEdit(title)
  controller.moveBook(0, -1)
  controller.moveBook(0, 1)
  server.next(`/api/v1/reader/collections/${before.id}`, { status: 403 })
  expect([await controller.save(), controller.hasChanges()]).toEqual([false, true])
  expect(await controller.save()).toBe(true)
  const [first, second, ...others] = before.books
  expect(listNamed(title)).toMatchObject({ books: [second, first, ...others], tags: before.tags })
  expect(navigator.currentRoute).toBe('/')

  const again = await openToEdit(title)
  await vi.waitFor(() => expect(again.genres.value).not.toEqual([]))
  for (const { key } of again.genres.value) if (!again.isGenre(key)) again.toggleGenre(key)
  await again.save()
  const { tags } = listNamed(title)
  expect(tags.slice(0, before.tags.length)).toEqual(before.tags)
  expect(tags).toHaveLength(12)
})

it('saves the first book as soon as it is picked, or takes it back', async () => {
  const title = '总有一天会读'
  const controller = await openToEdit(title, true)
  const book = controller.shelf.works.value[0]!
  server.next(`/api/v1/reader/collections/${listNamed(title).id}`, { status: 403 })
  await controller.pickFirst(book)
  expect(controller.chosen.value).toEqual([])
  await controller.pickFirst(book)
  expect(listNamed(title).books).toHaveLength(1)
  expect(navigator.currentRoute).toBe('/')
})

it('keeps what another keeper has done meanwhile, and a book that was taken out in sight until it is saved', async () => {
  const title = '校样里舍不得改的书'
  const controller = await openToEdit(title)
  const list = listNamed(title)
  const [first, second, ...others] = list.books
  const change = { books: [second!, ...others], description: 'By somebody else', tags: [...list.tags, 'theirs'] }
  server.state.setBooklists(server.state.booklists().map((it) => (it === list ? { ...it, ...change } : it)))
  controller.toggleBook(controller.books.value[2]!)
  expect([controller.books.value.length, controller.chosen.value.length]).toEqual([
    list.books.length,
    list.books.length - 1,
  ])
  controller.title.value = 'Another title'
  controller.toggleGenre('ours')
  server.next(`/api/v1/reader/collections/${list.id}`, { drop: 'request', times: 2 })
  await inNoTime(controller.save)
  expect(listNamed('Another title')).toMatchObject({
    description: 'By somebody else',
    books: [second, ...others.slice(1)],
    tags: [...list.tags, 'theirs', 'ours'],
  })
  expect(first).toBeDefined()
})
