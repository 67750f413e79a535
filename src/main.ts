import { bringHome, bringPageFiles } from './app/bring-home'
import { askWhichServer } from './app/which-server'
import { runWithErrorCapture } from './core/error-capture'

/** Whether the picture in `index.html` is one of the first tab. */
const promisesHome = () => !('leadsAway' in document.documentElement.dataset)

async function start(): Promise<void> {
  const server = askWhichServer()
  if (promisesHome()) bringHome()
  else bringPageFiles()
  const [asked, { startUp }] = await Promise.all([server, import('./app/start-up')])
  await startUp(asked)
}

// Older browsers show the page's own notice.
if (CSS.supports('(color: light-dark(red, blue)) and selector(:popover-open)')) runWithErrorCapture(start)
