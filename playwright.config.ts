import { defineConfig } from '@playwright/test'
import { testBrowser } from './scripts/chromium.mjs'
import { firefoxProjects } from './scripts/firefox'

/** Where the build lies that the journeys go through. `dist` may be on its way to readers. */
export const builtApp = 'node_modules/.cache/journeys'

export default defineConfig({
  testDir: 'tests',
  testMatch: '**/*.spec.ts',
  fullyParallel: true,
  workers: 6,
  reporter: 'list',
  // A busy machine takes its time.
  timeout: 90_000,
  expect: { timeout: 20_000 },
  use: {
    baseURL: process.env.JOURNEYS_URL,
    viewport: { width: 390, height: 844 },
    // Each journey would first keep the whole app on its device.
    serviceWorkers: 'block',
    hasTouch: true,
  },
  projects: [{ name: 'chromium', use: { launchOptions: testBrowser } }, ...firefoxProjects],
  webServer: {
    command: `npx vite build --mode preview --outDir ${builtApp} && npx vite preview --outDir ${builtApp} --port 0 --bypass-lock`,
    timeout: 300_000,
    // The server takes a free port and prints its address, which Playwright hands to the tests under this name.
    wait: { stdout: /(?<journeys_url>http:\/\/localhost:\d+)/ },
    env: { NO_COLOR: '1', FORCE_COLOR: '0' },
  },
})
