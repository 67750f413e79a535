// Where the browsers for tests live. CHROMIUM_PATH and FIREFOX_PATH override the search.
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

/** Debian's, which draws no windows, first: journeys take a third less of the machine in it. */
const names = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
]
const usualPlaces = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
]

const find = (names, places) => {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const onPath = names.flatMap((name) => folders.map((folder) => join(folder, name)))
  return [...onPath, ...places].find((path) => existsSync(path))
}

/** The path of an installed Chromium, or undefined. */
export const findChromium = () => process.env.CHROMIUM_PATH || find(names, usualPlaces)

/** The same for Firefox. */
export const findFirefox = () =>
  process.env.FIREFOX_PATH || find(['firefox-esr', 'firefox'], ['/Applications/Firefox.app/Contents/MacOS/firefox'])

const machine = { x64: 'x86_64', arm64: 'aarch64' }[process.arch]
const webKitFolders = ['4.1', '4.0', '6.0'].map((version) => `/usr/lib/${machine}-linux-gnu/webkit2gtk-${version}`)

/** Debian's WebKit, what drives it, and a screen for it; undefined where one of them is missing. */
export function findWebKit() {
  const [driver, screen] = [find(['WebKitWebDriver'], []), find(['Xvfb'], [])]
  const browser = webKitFolders.map((folder) => join(folder, 'MiniBrowser')).find((path) => existsSync(path))
  return driver && screen && browser ? { driver, screen, browser } : undefined
}

/** Starts it with the same few fonts on every machine; where the system has no fontconfig, with its own. */
export const testBrowser = {
  executablePath: findChromium(),
  env: { ...process.env, FONTCONFIG_FILE: join(import.meta.dirname, 'fonts.conf') },
}
