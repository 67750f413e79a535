import { bringHome, bringPageFiles } from './app/bring-home'
import { askWhichServer } from './app/which-server'
import { reportError, runWithErrorCapture } from './core/error-capture'
import { regainLostPart } from './platform/newer-version'

/** Whether the picture in `index.html` is one of the first tab. */
const promisesHome = () => !('leadsAway' in document.documentElement.dataset)

/** Between two attempts to fetch the start's code, in milliseconds. */
const pause = 3000

/** Without it the app cannot even say what is missing, so it goes on trying. */
async function bringStart(): Promise<typeof import('./app/start-up')> {
  try {
    return await import('./app/start-up')
  } catch (thrown) {
    reportError('zone', thrown)
    await new Promise((resolve) => setTimeout(resolve, pause))
    await regainLostPart()
    return bringStart()
  }
}

async function start(): Promise<void> {
  const server = askWhichServer()
  if (promisesHome()) bringHome()
  else bringPageFiles()
  const [asked, { startUp }] = await Promise.all([server, bringStart()])
  await startUp(asked)
}

// Older browsers show the page's own notice.
if (CSS.supports('(color: light-dark(red, blue)) and selector(:popover-open)')) runWithErrorCapture(start)
