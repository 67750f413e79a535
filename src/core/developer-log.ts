import { redactErrorText } from './redact-error-text'

export type LogLevel = 'info' | 'warn' | 'error'

/**
 * The developer log of the device: fixed developer texts under a class's name. It never leaves the device. Texts in Chinese
 * stay as they are, new ones are in English.
 */
export function developerLog(source: string, text: string, error?: unknown, level: LogLevel = 'warn'): void {
  console[level](`[${source}] ${text}${error === undefined ? '' : `: ${errorSummary(error)}`}`)
}

/**
 * What an error is and what caused it. Printed whole, a refused request would show its body, where a server may repeat
 * a password or token; of such a one only status and code are told.
 */
function errorSummary(error: unknown): string {
  if (!(error instanceof Error)) return typeof error
  const [status, httpStatus, code] = ['status', 'httpStatus', 'code'].map((name): unknown => Reflect.get(error, name))
  const isAnswer = typeof (status ?? httpStatus) === 'number'
  const facts = isAnswer ? [status ?? httpStatus, code] : [error.message]
  const told = redactErrorText([error.name, ...facts.filter(Boolean)].join(' '))
  return error.cause === undefined ? told : `${told} < ${errorSummary(error.cause)}`
}
