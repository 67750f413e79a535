const start = Date.now()

/** Counted from the start of the server, so that what happened yesterday did so yesterday all day long. */
export const daysAgo = (days: number): string => new Date(start - days * 24 * 3600_000).toISOString()
