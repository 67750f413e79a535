import { Failure } from '../platform/failure'
import { developerLog } from './developer-log'
import { redactErrorText } from './redact-error-text'

/** framework: while a page was drawn; platform: nobody caught it; zone: start-up and what it awaits. */
export type AppErrorSource = 'framework' | 'platform' | 'zone'

export interface AppErrorReport {
  readonly source: AppErrorSource
  readonly errorType: string
  /** Only of mistakes in the program: a failure's text may hold what the outside sent. */
  readonly message: string
  readonly stack: string
  readonly context: string | null
}

export const AppErrorReport = {
  capture(source: AppErrorSource, error: unknown, context?: string): AppErrorReport {
    const isMistake = error instanceof Error && !(error instanceof Failure) && error.name !== 'AbortError'
    return {
      source,
      errorType: error instanceof Error ? error.name : typeof error,
      message: isMistake ? redactErrorText(error.message) : '',
      stack: error instanceof Error ? withoutMessage(error) : '',
      context: context ? redactErrorText(context) : null,
    }
  },

  line: ({ source, errorType, message, context }: AppErrorReport): string =>
    [source, errorType, message, context].filter(Boolean).join(' | '),
}

// "    at open (https://app/x.js:1:2)" in some browsers, "open@https://app/x.js:1:2" in the others.
const frame = /^\s+at \S|^[^\s@]*@\S+:\d+:\d+$/

/** The frames alone: some stacks begin with the error's unredacted text, and an address may carry a token. */
const withoutMessage = (error: Error) =>
  (error.stack ?? '')
    .split('\n')
    .filter((line) => frame.test(line) && !error.message.includes(line.trim()))
    .map((line) => line.replace(/^([^?#]*)[?#].*?(:\d+:\d+\)?)$/, '$1$2'))
    .join('\n')

const reported = new WeakSet<object>()

/** Writes an error to the developer log, once. Never throws. */
export function reportError(source: AppErrorSource, error: unknown, context?: string): void {
  try {
    if (typeof error === 'object' && error !== null) {
      if (reported.has(error)) return
      reported.add(error)
    }
    const report = AppErrorReport.capture(source, error, context)
    const text = [AppErrorReport.line(report), report.stack].filter(Boolean).join('\n')
    developerLog('ErrorReporter', text, undefined, 'error')
  } catch {
    // Reporting an error must not be the next one.
  }
}

/** The outermost frame of the program: whatever nobody caught reaches the developer log, redacted. */
export function runWithErrorCapture(start: () => Promise<void>): void {
  // Left to itself, the browser prints an error's text as it is.
  window.addEventListener('error', (event) => {
    // Chromium's notice that an element changed its size twice in a frame comes as an error, and is none.
    if (!event.error && event.message.startsWith('ResizeObserver loop')) return
    reportError('platform', event.error ?? event.message)
    if (event.error) event.preventDefault()
  })
  window.addEventListener('unhandledrejection', (event) => {
    reportError('platform', event.reason)
    event.preventDefault()
  })

  start().catch((error: unknown) => reportError('zone', error))
}
