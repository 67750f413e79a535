import type { Chapter } from './library/chapter'
import { chapterOf } from './library/library'
import type { PastReading } from './library/pasts'

/** The last place of a reader in a work. */
export type Reading = PastReading

export const lengthOf = (chapter: Chapter | null): number =>
  (chapter?.paragraphs ?? []).reduce((sum, { body }) => sum + body.length + 1, -1)

/** How much of the work lies behind a place: of the chapters that there are now, not of those that there were then. */
export function progressOf({ chapterId, share }: Reading): number | null {
  const place = chapterOf(chapterId)
  if (!place) return null
  const chapters = place.work.chapters()
  return Math.min(1, (chapters.indexOf(place.entry) + share) / chapters.length)
}
