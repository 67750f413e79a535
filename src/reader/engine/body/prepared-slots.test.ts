import { h } from 'preact'
import { expect, it } from 'vitest'
import { PreparedSlots } from './prepared-slots'
import { ReaderPager } from './reader-pager'

it('lets go of what lies far behind as soon as pages rest, since its owner closes it then', async () => {
  const pager = new ReaderPager()
  const slots = new PreparedSlots<number>(pager)
  const source = { pageAt: (index: number) => index, drawSlot: () => h('p', null), wholeOf: String }
  const prepared = () => slots.list(source).map(({ index }) => index)
  for (const index of [1, 2, 3, 4]) {
    await pager.turnTo(index)
    prepared()
  }
  expect(prepared()).toEqual([2, 3, 4])
})
