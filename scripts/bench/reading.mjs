// What a reader waits for in the app itself: opening a book, turning its pages, finding a chapter. As in the other measures
// only the processor's time counts.
import { phone } from './app.mjs'

const text = '[data-page-layer="/reader"]:not([inert]) [data-key^="reader-paragraph"]'

export async function measureReading({ page, address, idOf, best, rest, press, memory }, report, firstPage) {
  const back = async () => {
    await page.keyboard.press('Escape')
    await rest(800)
  }
  const open = async (name, work) => {
    await page.goto(`${address}${name}?workId=${idOf('work', work)}`)
    await page.waitForSelector(name === 'reader' ? text : '[data-key="book-detail-read"]')
    await rest(1500)
  }
  const openReader = async () => {
    await page.click('[data-key="book-detail-read"]')
    await page.waitForSelector(text)
  }

  await open('book-detail', 'five-thousand-days')
  await openReader()
  await rest(1500)
  await back()
  const opening = await best(5, openReader, async () => {
    await rest(800)
    await back()
  })
  report(
    'app: from a tap to the text of a book on the device',
    phone * opening,
    Math.round(150 + 1.5 * phone * firstPage),
    ' ms',
  )

  await openReader()
  // Once slowly, so that the chapters are on the device. Each is a page long.
  await press('ArrowRight', 10, 600)
  await press('ArrowLeft', 10, 300)
  await page.evaluate(watchForBlankPages)
  const turns = await best(
    3,
    () => press('ArrowRight', 10, 200),
    () => press('ArrowLeft', 10, 400),
  )
  // A turn takes some fifteen frames.
  report('app: a frame of ten turns in two seconds, through as many chapters', (phone * turns) / 150, 16, ' ms')
  report('app: frames without a text meanwhile', await page.evaluate('window.blankFrames'), 0, '')

  const openContents = async () => {
    await page.click('[data-key="reader-chrome-directory"]')
    await page.waitForSelector('[data-key="reader-directory-count"]')
  }
  const contents = async () => {
    await page.mouse.click(195, 420)
    await rest(500)
    return best(5, openContents, back)
  }
  const long = await contents()
  await open('reader', 'leeks')
  // Six rows fill less than half of the screen.
  report('app: contents of 5,000 chapters, to those of 6', long / (await contents()), 2, ' x')

  await open('reader', 'five-thousand-days')
  const memoryAfter = async (chapters) => {
    await press('ArrowRight', chapters, 350)
    return memory()
  }
  const third = await memoryAfter(3)
  report('app: memory after twenty chapters, to that after three', (await memoryAfter(17)) / third, 1.3, ' x')
}

/** Runs in the page: counts the frames that show a page whose text isn't there. */
function watchForBlankPages() {
  window.blankFrames = 0
  const isSeen = (element) => {
    const { left, right } = element.getBoundingClientRect()
    return right > 20 && left < innerWidth - 20
  }
  const look = () => {
    if ([...document.querySelectorAll('[data-page-layer="/reader"] [data-key="reader-page-skeleton"]')].some(isSeen))
      window.blankFrames++
    requestAnimationFrame(look)
  }
  requestAnimationFrame(look)
}
