// How smoothly the app moves under a finger: the longest frame of each walk, to that of an empty page which is scrolled in the
// same run. With the processor slowed four times, as on a slow phone, eighteen of those are some 50 ms.
const most = 18
const rounds = 2

const key = (name) => `[data-key="${name}"]`
const words = '[data-key^="reader-paragraph"]'

/** Walks through the app, or only through the parts whose name has a given word. */
export async function measureFrames({ page, address, idOf, rest }, report, part = '') {
  const browser = page.context().browser()
  const devtools = await page.context().newCDPSession(page)
  const touch = (type, ...touchPoints) => devtools.send('Input.dispatchTouchEvent', { type, touchPoints })
  const swipe = (across, down) => async () => {
    const at = (share) => ({ x: 195 + across * (share - 0.5), y: 520 + down * (share - 0.5) })
    await touch('touchStart', at(0))
    for (let move = 1; move <= 8; move++) await touch('touchMove', at(move / 8))
    await touch('touchEnd')
  }
  const press = (name) => () => page.keyboard.press(name)
  const tap = (selector) => () => page.tap(selector)
  const tab = (place) => tap(`nav button:nth-of-type(${place})`)
  const times = (count, step) => Array.from({ length: count }, () => step)
  const scrolling = [...times(8, swipe(0, -300)), ...times(4, swipe(0, 300))]
  const inTurn = async (...steps) => {
    for (const step of steps) {
      await step()
      await rest(400)
    }
  }
  const home = async () => {
    await page.goto(address)
    await page.waitForSelector(`${key('home-feed')} ${words}`)
    await rest(2000)
  }
  const reader = async (work, ...steps) => {
    await page.goto(`${address}reader?workId=${idOf('work', work)}`)
    await page.waitForSelector(`[data-page-layer="/reader"] ${words}`)
    await rest(2000)
    await inTurn(...steps)
  }
  const signIn = async () => {
    await home()
    await inTurn(tab(5), tap(key('sign-in:profileTab')), tap(key('login-primary')))
    await page.fill(`${key('login-identifier')} input`, 'reader')
    await page.fill(`${key('login-password')} input`, 'paper-and-ink')
    await inTurn(press('Enter'), () => rest(2000), press('Escape'))
  }
  const keepWorks = (count) =>
    page.route('**/api/v1/reader/bookshelf', async (route) => {
      const response = await route.fetch()
      const answer = await response.json()
      const items = Array.from({ length: count }, (_, place) => {
        return { ...answer.items[place % answer.items.length], work_id: `${place}` }
      })
      await route.fulfill({ response, json: { ...answer, items } })
    })

  /** Of the steps after the first, which leads to where they begin. */
  const longestFrame = async ([start, ...steps]) => {
    const frames = steps.map(() => Infinity)
    for (let round = 0; round < rounds; round++) {
      await start()
      for (const [place, step] of steps.entries()) {
        await browser.startTracing(page, { categories: ['toplevel', 'devtools.timeline'] })
        await step()
        await rest(300)
        // Whatever disturbs a step makes its frames longer, never shorter.
        frames[place] = Math.min(frames[place], longestIn(JSON.parse(await browser.stopTracing()).traceEvents))
      }
    }
    return Math.max(...frames)
  }

  // Its calls tell which thread is the page's own.
  await page.addInitScript(() => {
    const look = () => requestAnimationFrame(look)
    look()
  })
  await keepWorks(800)
  await signIn()
  const empty = await longestFrame([() => page.goto('data:text/html,<p style="height: 9999px">'), ...scrolling])
  const walks = {
    'home: 40 cards under a quick finger': [home, ...times(40, swipe(0, -300))],
    'explore, from its first opening on': [home, tab(2), ...scrolling],
    'shelf of 800 works': [home, tab(4), ...scrolling],
    'reader: pages': [() => reader('leeks'), ...times(12, swipe(-250, 0))],
    'reader: another size of letters, far into a long chapter': [
      () =>
        reader(
          'everything-in-the-house',
          ...times(12, press('ArrowRight')),
          press('Enter'),
          tap(key('reader-chrome-settings')),
        ),
      () => page.press(key('reader-settings-font-size'), 'ArrowRight'),
      () => page.press(key('reader-settings-font-size'), 'ArrowLeft'),
    ],
    'reader: contents of 5,000 chapters': [
      () => reader('five-thousand-days', press('Enter')),
      tap(key('reader-chrome-directory')),
      ...scrolling,
      press('Escape'),
    ],
    'reader: comments': [
      () => reader('lamp-river'),
      tap('[data-key^="reader-comment-bubble"]'),
      ...scrolling,
      press('Escape'),
    ],
  }
  for (const [name, walk] of Object.entries(walks)) {
    if (name.includes(part)) report(`frame, ${name}`, (await longestFrame(walk)) / empty, most, ' x')
  }
}

/** The longest time that the page's thread did one thing, during which no frame comes. */
function longestIn(events) {
  const { pid, tid } = events.find(({ name }) => name === 'FireAnimationFrame')
  // What waits for an answer goes on between two tasks.
  const isWork = ({ name }) => /(RunTask|MicrotaskCheckpoint)$/.test(name)
  const own = events.filter((event) => event.pid === pid && event.tid === tid && isWork(event))
  return Math.max(...own.map(({ tdur = 0 }) => tdur))
}
