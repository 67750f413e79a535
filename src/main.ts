import { startUp } from './app/start-up'
import { runWithErrorCapture } from './core/error-capture'

runWithErrorCapture(startUp)
