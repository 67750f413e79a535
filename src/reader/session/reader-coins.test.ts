import { beforeEach, expect, it, vi } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { signInTestReader } from '../../common/test-device'
import type { ReaderController } from './reader-controller'
import { openReader, startReaderDevice, until } from './test-reader'

vi.spyOn(console, 'warn').mockImplementation(() => {})
const unlocks = '/api/v1/reader/credits/chapter-unlocks'
const book = works().find(({ access, chapters }) => access === 'coins_chapter' && chapters().length > 1)!
const last = book.chapters().at(-1)!.id

let server: LocalServer
let reader: ReaderController

beforeEach(async () => {
  server = createLocalServer()
  await signInTestReader(await startReaderDevice(server.fetch))
  reader = openReader(book.id, { chapterId: last })
  await until(() => expect(reader.coins.quote.value).not.toBeNull())
})

const price = () => reader.coins.quote.value!.pricing.chapterPriceCoins!
const keys = () =>
  server.log
    .filter(({ path }) => path === unlocks)
    .map(({ body }) => (body as { idempotency_key: string }).idempotency_key)

it.each([
  ['that of the chapter', false],
  ['that of the whole work', true],
])('opens a closed chapter for the price that was shown: %s', async (_, isWholeWork) => {
  expect(reader.core.barrier.value?.chapterId).toBe(last)
  const shown = isWholeWork ? reader.coins.quote.value!.pricing.workUnlockPriceCoins! : price()
  await reader.coins.unlock(shown + 1, isWholeWork)
  expect(keys()).toEqual([])
  await reader.coins.unlock(shown, isWholeWork)
  await until(() => expect(reader.core.chapter.value?.chapterId).toBe(last))
  expect(reader.core.barrier.value).toBeNull()
})

it('reads on into a chapter that was bought before', async () => {
  const [end, bought] = book.chapters().slice((book.free_chapters ?? 1) - 1)
  const reopen = (chapterId: string) => {
    reader.close()
    reader = openReader(book.id, { chapterId })
  }
  reopen(bought!.id)
  await until(() => expect(reader.coins.quote.value).not.toBeNull())
  await reader.coins.unlock(price(), false)
  reopen(end!.id)
  await until(() => expect(reader.core.chapter.value?.chapterId).toBe(end!.id))
  reader.turns.openNextChapter()
  await until(() => expect(reader.core.chapter.value?.chapterId).toBe(bought!.id))
})

it('pays once when the answer is lost', async () => {
  const { balance } = reader.coins.quote.value!.wallet
  const paid = price()
  server.next(unlocks, { drop: 'answer' })
  await reader.coins.unlock(paid, false)
  await until(() => expect(reader.core.chapter.value?.chapterId).toBe(last))
  expect(new Set(keys()).size).toBe(1)
  const { wallets, accounts } = server.state
  const wallet = wallets.of(accounts.byIdentifier('reader')!)
  expect(wallet.paid + wallet.given).toBe(balance - paid)
})

it('has opened the chapter also for who left before the answer came', async () => {
  server.next(unlocks, { delayMs: 50 })
  const paying = reader.coins.unlock(price(), false)
  reader.close()
  await paying
  const next = openReader(book.id, { chapterId: last })
  await until(() => expect(next.core.chapter.value?.chapterId).toBe(last))
})

it('drops a price that arrives for another chapter than the one in the way', async () => {
  server.next('/api/v1/reader/works', { delayMs: 20 })
  const loading = reader.coins.loadQuote()
  reader.trial.return()
  await loading
  expect([reader.coins.target.value, reader.coins.quote.value, reader.coins.isLoading.value]).toEqual([
    null,
    null,
    false,
  ])
})
