// `npm test`: every check, one exit code. Brings its own packages and, where it can, a Chromium.
import { spawnSync } from 'node:child_process'
import { findChromium, findFirefox, findWebKit } from './chromium.mjs'
import './install.mjs'

function run(command, args, options = {}) {
  return spawnSync(command, args, { stdio: 'inherit', shell: process.platform === 'win32', ...options }).status === 0
}

function ensureChromium() {
  if (findChromium()) return
  const asRoot = process.getuid?.() === 0 ? [] : ['sudo', '-n']
  const apt = (...args) => {
    const [command, ...rest] = [...asRoot, 'apt-get', ...args]
    // It tells of every file; only what goes wrong matters.
    const stdio = ['ignore', 'ignore', 'inherit']
    return run(command, rest, { stdio, env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } })
  }
  if (process.platform === 'linux') {
    console.log('Installing browsers for the tests ...')
    if (apt('update', '-qq') && apt('install', '-y', '-qq', 'chromium-headless-shell') && findChromium()) {
      if (!findFirefox()) apt('install', '-y', '-qq', 'firefox-esr')
      if (!findWebKit()) apt('install', '-y', '-qq', 'webkit2gtk-driver', 'xvfb')
      return
    }
  }
  console.error(
    'The browser tests need a Chromium. Install one (Debian: apt-get install chromium; otherwise Chrome or Chromium\n' +
      'from its maker), or set CHROMIUM_PATH to the program.',
  )
  process.exit(1)
}

ensureChromium()
if (!findFirefox()) console.log('No Firefox: its journeys are left out (Debian: apt-get install firefox-esr).')
if (!findWebKit()) console.log('No WebKit: its journeys are left out (Debian: apt-get install webkit2gtk-driver xvfb).')
const steps = ['types', 'lint', 'test:parts', 'test:journeys']
const failed = []
for (const step of steps) {
  console.log(`\n== ${step}`)
  if (!run('npm', ['run', '--silent', step])) failed.push(step)
}
console.log(failed.length === 0 ? '\nAll checks passed.' : `\nFailed: ${failed.join(', ')}`)
process.exit(failed.length === 0 ? 0 : 1)
