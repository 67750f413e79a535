const isReady = (projectionStatus: string | null) => projectionStatus === 'ready'

/** The locale of a text as it is shown: a server translation counts only once it is ready. */
export const projectedLocale = <T extends string | null>(
  projectionStatus: string | null,
  projected: T,
  source: T,
): T => (isReady(projectionStatus) ? projected : source)

/** Whether a comment offers the switch to the wording it was written in. */
export function canToggleCommentSource(
  body: string,
  projectionStatus: string | null,
  sourceBody: string | null,
): boolean {
  if (projectionStatus !== null && !isReady(projectionStatus)) return false
  const source = sourceBody?.trim() ?? ''
  return source !== '' && source !== body.trim()
}
