import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'
import packageJson from './package.json' with { type: 'json' }
import { testBrowser } from './scripts/chromium.mjs'
import { contentSecurity } from './scripts/content-security.ts'
import { firstLoad } from './scripts/first-load.ts'
import { keptApp } from './scripts/kept-app.ts'
import { localServer } from './scripts/local-server.ts'
import { wholeCatalogs } from './scripts/whole-catalogs.ts'

// What the app tells the server of itself.
const version = JSON.stringify(packageJson.version)

// Start-up, then the main page with its first tab.
const firstScreen = {
  start: ['/src/app/start-up.tsx'],
  'first-screen': ['/src/app/shell/application-page.tsx', '/src/pages/home/home-page.tsx'],
}

// What belongs to it and can wait for its first words.
const afterFirstWords = {
  session: ['/src/api/auth/refresh-stored-session.ts'],
  words: ['/src/reader/engine/selection/selection-tools.ts', '/src/reader/engine/page/open-note.tsx'],
  tools: ['/src/pages/home/actions/home-tools.ts'],
}

// What readers mostly open from there.
const nextScreens = {
  explore: ['/src/pages/explore/explore-page.tsx'],
  shelf: ['/src/pages/shelf/shelf-page.tsx'],
  work: ['/src/pages/book-detail/book-detail-page.tsx'],
  reader: ['/src/reader/view/reader-page.tsx', '/src/reader/engine/blocks/block-parts.ts'],
}

const phone = { width: 390, height: 844 }

// A busy machine takes its time.
const patience = {
  testTimeout: 90_000,
  hookTimeout: 90_000,
  expect: { poll: { timeout: 20_000 } },
  setupFiles: ['scripts/patient-waits.ts'],
}

export default defineConfig({
  // Preact's components need no plugin of their own.
  oxc: { jsx: { runtime: 'automatic', importSource: 'preact' } },
  optimizeDeps: {
    // Fetched only with some books, a conversation or a reader's place; found that late, they would make the page start anew.
    include: [
      'hyphen/es',
      'hyphen/fr',
      '@tanstack/virtual-core',
      '@noble/hashes/legacy.js',
      '@rapideditor/country-coder',
    ],
    rolldownOptions: { transform: { jsx: { runtime: 'automatic', importSource: 'preact' } } },
  },
  plugins: [
    localServer(),
    wholeCatalogs(),
    contentSecurity(),
    firstLoad({ kilobytes: 134, firstScreen, afterFirstWords, nextScreens }),
    keptApp(),
  ],
  define: { 'import.meta.env.VITE_APP_VERSION': version },
  build: {
    target: 'es2022',
    // The oldest that the app runs in. All know `light-dark()`: what stands in for it elsewhere looks at the whole page only,
    // and the panels of a dark book would get the ink of the app's light theme.
    cssTarget: ['chrome123', 'edge123', 'firefox125', 'safari17.5'],
    manifest: true,
    // All browsers that the app runs in know it.
    modulePreload: { polyfill: false },
    // In kB: the map of regions has more than other parts may, and is fetched by few.
    chunkSizeWarningLimit: 640,
    // The page's security policy takes faces from files only.
    assetsInlineLimit: (file) => (file.endsWith('.woff2') ? false : undefined),
  },
  test: {
    // What the app logs is told of tests that fail.
    silent: 'passed-only',
    // Read only here; a busy machine takes its time to open a browser as well.
    browser: { connectTimeout: 300_000 },
    projects: [
      {
        extends: true,
        // Its threads take packages as they are.
        environments: { __vitest_vm__: { optimizeDeps: { noDiscovery: true } } },
        test: {
          ...patience,
          name: 'unit',
          setupFiles: [...patience.setupFiles, 'scripts/end-timers.ts'],
          // One thread for many files: to start one and to load the tools into it takes longer than most tests.
          pool: 'vmThreads',
          environment: 'node',
          include: ['{src,server,scripts}/**/*.test.{ts,tsx}'],
          exclude: ['**/*.browser.test.*'],
        },
      },
      {
        extends: true,
        test: {
          ...patience,
          name: 'browser',
          include: ['src/**/*.browser.test.{ts,tsx}'],
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({ launchOptions: testBrowser }),
            instances: [{ browser: 'chromium', viewport: phone }],
          },
        },
      },
    ],
  },
})
