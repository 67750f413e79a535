import { firefox, type PlaywrightTestProject } from '@playwright/test'
import { findFirefox, testBrowser } from './chromium.mjs'

/** The journeys that the system's own Firefox makes as well, where there is one. */
export const firefoxProjects: PlaywrightTestProject[] = findFirefox()
  ? [
      {
        name: 'firefox',
        testMatch: /(home|navigation|reading)\.spec/,
        workers: 3,
        // Many windows of it take their time.
        timeout: 180_000,
        expect: { timeout: 60_000 },
        use: {
          browserName: 'firefox',
          channel: 'moz-firefox',
          launchOptions: {
            executablePath: findFirefox(),
            // Its sandbox keeps the tests' faces from its pages.
            env: { ...testBrowser.env, MOZ_DISABLE_CONTENT_SANDBOX: '1' },
          },
        },
      },
    ]
  : []

// Playwright sets the colour scheme of every new window with a command that Firefox 153 doesn't know yet.
const { launch } = firefox
firefox.launch = async (options) => {
  const browser = await launch.call(firefox, options)
  // biome-ignore lint/suspicious/noExplicitAny: Playwright has no public way to its connection.
  const session = (browser as any)._connection.toImpl(browser)._browserSession
  const { send } = session
  session.send = (method: string, values: unknown) =>
    send.call(session, method, values).catch((fault: unknown) => {
      if (method !== 'emulation.setMediaFeaturesOverride') throw fault
    })
  return browser
}
