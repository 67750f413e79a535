import { runWithErrorCapture } from './core/error-capture'

runWithErrorCapture(async () => {
  const { startUp } = await import('./app/start-up')
  await startUp()
})
