import { Hono } from 'hono'
import { expect, it } from 'vitest'
import { pageOf } from './paging'

it('goes on behind the last item that was sent, whatever was added or removed meanwhile', async () => {
  let items = ['a', 'b', 'c', 'd', 'e']
  const app = new Hono().get('/', (c) => c.json(pageOf(c, items, (item) => item)))
  const page = async (cursor = '') => (await app.request(`/?limit=2&cursor=${cursor}`)).json()
  const first = await page()
  items = ['new', 'a', 'b', 'c', 'd', 'e']
  expect((await page(first.next_cursor)).items).toEqual(['c', 'd'])
  items = ['a', 'c', 'd', 'e']
  const second = await page(first.next_cursor)
  expect(second.items).toEqual(['d', 'e'])
  expect(second.next_cursor).toBeNull()
})
