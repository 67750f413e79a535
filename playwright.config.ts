import { defineConfig } from '@playwright/test'
import { testBrowser } from './scripts/chromium.mjs'
import { firefoxProjects } from './scripts/firefox'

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
    hasTouch: true,
  },
  projects: [{ name: 'chromium', use: { launchOptions: testBrowser } }, ...firefoxProjects],
  webServer: {
    command: 'npx vite preview --port 0 --bypass-lock',
    // The server takes a free port and prints its address, which Playwright hands to the tests under this name.
    wait: { stdout: /(?<journeys_url>http:\/\/localhost:\d+)/ },
    env: { NO_COLOR: '1', FORCE_COLOR: '0' },
  },
})
