import type { VarnelReadingMarksPageText } from './reading-marks-text'

interface BookMarks {
  /** From 0 to 1; null when the book was never opened. */
  readonly progress: number | null
  readonly highlights: number
  readonly notes: number
  readonly bookmarks: number
}

/** "35% read · 12 highlights · 3 notes": what a book holds, without what it has none of. */
export function marksSummary(text: VarnelReadingMarksPageText, marks: BookMarks): string {
  const percent = Math.round(Math.min(Math.max(marks.progress ?? 0, 0), 1) * 100)
  return [
    marks.progress === null ? '' : text.progress({ percent }),
    marks.highlights > 0 ? text.highlights(marks.highlights) : '',
    marks.notes > 0 ? text.notes(marks.notes) : '',
    marks.bookmarks > 0 ? text.bookmarks(marks.bookmarks) : '',
  ]
    .filter((part) => part !== '')
    .join(' · ')
}
