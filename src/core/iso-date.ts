const isoDate =
  /^(\d{4})-(\d\d)-(\d\d)(?:[T ](\d\d):(\d\d)(?::(\d\d)(?:[.,](\d{1,9}))?)?\s*(Z|[+-]\d\d(?::?\d\d)?)?)?$/i

/** Reads an ISO-8601 date or date-time strictly. A text without a zone is local time, a date alone included. */
export function parseIsoDate(text: string): Date | null {
  const match = isoDate.exec(text.trim())
  if (!match) return null
  const [year, month, day, hour, minute, second] = match.slice(1, 7).map((part) => Number(part ?? 0))
  const milliseconds = Math.trunc(Number(`0.${match[7] ?? 0}`) * 1000)
  const parts = [year!, month! - 1, day!, hour!, minute!, second!, milliseconds] as const
  const utc = new Date(Date.UTC(...parts))
  const isReal =
    utc.getUTCMonth() === parts[1] && utc.getUTCDate() === day && hour! < 24 && minute! < 60 && second! < 60
  if (!isReal) return null
  const zone = match[8]
  if (zone === undefined) return new Date(...parts)
  if (zone.toUpperCase() === 'Z') return utc
  const [, sign, hours, minutes] = /^([+-])(\d\d):?(\d\d)?$/.exec(zone)!
  const offset = (Number(hours) * 60 + Number(minutes ?? 0)) * 60_000
  return new Date(utc.getTime() - (sign === '-' ? -offset : offset))
}
