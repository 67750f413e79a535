import { startUp } from './app/start-up'
import { runWithErrorCapture } from './core/error-capture'

// Older browsers show the page's own notice.
if (CSS.supports('(color: light-dark(red, blue)) and selector(:popover-open)')) runWithErrorCapture(startUp)
