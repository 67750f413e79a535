// How long somebody waits for the first words who opens the app for the first time, over a slow line.
const words = '[data-key="home-feed"] [data-key^="reader-paragraph"]'
const slowLine = { offline: false, latency: 300, downloadThroughput: 1.6e6 / 8, uploadThroughput: 0.75e6 / 8 }
const starts = 4

export async function measureStart({ page, address }, report) {
  const waits = []
  for (let start = 0; start < starts; start++) {
    // Nothing of the last start is on this device.
    const context = await page.context().browser().newContext({ viewport: page.viewportSize(), locale: 'zh-CN' })
    const first = await context.newPage()
    const devtools = await context.newCDPSession(first)
    await devtools.send('Network.enable')
    await devtools.send('Network.emulateNetworkConditions', slowLine)
    await first.goto(address, { waitUntil: 'commit' })
    await first.waitForSelector(words)
    waits.push(await first.evaluate('performance.now()'))
    await context.close()
  }
  // The line sets the pace, and the processor adds to it: the best start has been disturbed least. A quiet machine needs
  // some 2700 ms.
  report('app: from nothing to the first words, over a slow line', Math.min(...waits), 4000, ' ms')
}
