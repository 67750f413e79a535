// How long somebody waits for the first words who opens the app for the first time, over a slow line.
const words = '[data-key="home-feed"] [data-key^="reader-paragraph"]'
const slowLine = { offline: false, latency: 300, downloadThroughput: 1.6e6 / 8, uploadThroughput: 0.75e6 / 8 }
const starts = 4

/** Runs in the page: whoever asks it from outside hears late of what a busy page has drawn. */
function noteWords(selector) {
  const look = () => {
    if (document.querySelector(selector)) window.wordsAt = performance.now()
    else requestAnimationFrame(look)
  }
  look()
}

export async function measureStart({ page, address }, report) {
  const waits = []
  for (let start = 0; start < starts; start++) {
    // Nothing of the last start is on this device.
    const context = await page.context().browser().newContext({ viewport: page.viewportSize(), locale: 'zh-CN' })
    const first = await context.newPage()
    await first.addInitScript(noteWords, words)
    const devtools = await context.newCDPSession(first)
    await devtools.send('Network.enable')
    await devtools.send('Network.emulateNetworkConditions', slowLine)
    await first.goto(address, { waitUntil: 'commit' })
    await first.waitForFunction(() => window.wordsAt)
    waits.push(await first.evaluate('window.wordsAt'))
    await context.close()
  }
  // The line sets the pace, and the processor adds to it: the best start has been disturbed least. A quiet machine needs
  // some 1900 ms.
  report('app: from nothing to the first words, over a slow line', Math.min(...waits), 3000, ' ms')
}
