export type LogLevel = 'info' | 'warn' | 'error'

/** The developer log of the device: fixed developer texts under a class's name. It never leaves the device. */
export function developerLog(source: string, text: string, detail?: unknown, level: LogLevel = 'warn'): void {
  const line = `[${source}] ${text}`
  if (detail === undefined) console[level](line)
  else console[level](line, detail)
}
