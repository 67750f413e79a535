// What a reader feels on the home tab: how soon there is something to read, and how smoothly the next cards come.
import { phone } from './app.mjs'

const paragraph = '[data-key="home-feed"] [data-key^="reader-paragraph"]'

export async function measureHome({ page, address, rest, best, press, memory, slowDown }, report) {
  const waits = []
  await slowDown(true)
  for (let start = 0; start < 4; start++) {
    await page.goto(address)
    await page.waitForSelector(paragraph)
    waits.push(await page.evaluate('performance.now()'))
    await rest(2500)
  }
  await slowDown(false)
  // The first start had nothing on the device. A quiet machine needs some 2400 ms.
  report('app: from opening it again to the first words', Math.min(...waits.slice(1)), 3600, ' ms')

  const elements = () => page.evaluate('document.querySelectorAll("*").length')
  await press('ArrowDown', 5, 700)
  const [elementsThen, memoryThen] = [await elements(), await memory()]
  const swipes = await best(
    4,
    () => press('ArrowDown', 5, 700),
    () => rest(300),
  )
  // Some forty frames for each card.
  report('app: a frame of five cards, each looked at for a moment', (phone * swipes) / 200, 16, ' ms')
  // Some kinds of cards have more of them.
  report('app: elements after 25 cards, to those after 5', (await elements()) / elementsThen, 2, ' x')
  report('app: memory after 25 cards, to that after 5', (await memory()) / memoryThen, 1.3, ' x')
}
