import { beforeEach, expect, it } from 'vitest'
import { createLocalServer, type LocalServer } from '../local-server'
import { askAs } from '../test-client'

let server: LocalServer
beforeEach(() => {
  server = createLocalServer()
})

/** The first chapter of the logbook that costs something. */
const locked = 'reader/chapters/five-thousand-days-121'

async function unlocking(person: string, price = 5) {
  const ask = askAs(server, person)
  const { json } = await ask('GET', locked)
  const body = { work_id: json.work_id, chapter_id: json.chapter_id, expected_price_coins: price, idempotency_key: 'k' }
  return () => ask('POST', 'reader/credits/chapter-unlocks', body)
}

const balanceOf = async (person: string) =>
  (await askAs(server, person)('GET', 'reader/credits/wallet')).json.coins_balance

it('opens a chapter for coins, paid once however often it is asked for', async () => {
  const ask = askAs(server, 'lin-wan')
  expect((await ask('GET', locked)).json).toMatchObject({ access_status: 'entitlement_required', paragraphs: [] })
  const before = await balanceOf('lin-wan')
  const unlock = await unlocking('lin-wan')
  const [first, again] = [await unlock(), await unlock()]
  expect(again.json).toEqual(first.json)
  expect(await balanceOf('lin-wan')).toBe(before - 5)
  const { access_status, paragraphs } = (await ask('GET', locked)).json
  expect([access_status, paragraphs.length > 0]).toEqual(['credit_chapter_unlock', true])
})

it.each([
  ['newcomer', 5, 'insufficient_coins'],
  ['zhou-buyi', 5, 'coin_spending_frozen'],
  ['lin-wan', 4, 'coin_price_changed'],
])('refuses %s who offers %i coins with %s, and takes nothing', async (person, price, code) => {
  const before = await balanceOf(person)
  const unlock = await unlocking(person, price)
  expect((await unlock()).json.error.code).toBe(code)
  expect(await balanceOf(person)).toBe(before)
})
