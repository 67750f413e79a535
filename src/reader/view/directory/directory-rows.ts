/** A line of a table of contents: a chapter, or something inside one. */
export interface ReaderDirectoryEntry {
  readonly id: string
  /** 0 for what isn't counted. What lies inside a chapter carries the chapter's. */
  readonly number: number
  readonly title: string
  /** Of the title; the list's own where it is null. */
  readonly locale: string | null
  readonly readingMinutes: number | null
  /** Said behind the title where nobody has counted the minutes. */
  readonly detail?: string
  readonly isLocked: boolean
  /** The volume that the chapter belongs to. */
  readonly groupTitle: string | null
  /** What it lies inside of; null for a chapter. */
  readonly parentId: string | null
  /** 0 for a chapter. */
  readonly depth: number
}

/** A heading over the chapters of a volume; it leads to the volume's first. */
export interface ReaderDirectoryGroup {
  readonly id: string
  readonly groupTitle: string
  readonly firstId: string
}

export type ReaderDirectoryRow = ReaderDirectoryEntry | ReaderDirectoryGroup

export const isDirectoryGroup = (row: ReaderDirectoryRow): row is ReaderDirectoryGroup => 'firstId' in row

export interface ReaderDirectoryView {
  readonly query: string
  readonly isAscending: boolean
}

/** What the list shows of its entries. These stand in reading order, each behind what it lies inside of. */
export function readerDirectoryRows(
  entries: readonly ReaderDirectoryEntry[],
  { query, isAscending }: ReaderDirectoryView,
): readonly ReaderDirectoryRow[] {
  const found = findEntries(entries, query.trim().toLowerCase())
  const chapters = chaptersOf(entries)
  const rows: ReaderDirectoryRow[] = []
  let shownRun: string | null = null
  for (let step = 0; step < chapters.length; step++) {
    const place = isAscending ? step : chapters.length - 1 - step
    const { start, run } = chapters[place]!
    const end = chapters[place + 1]?.start ?? entries.length
    const chapter = entries[start]!
    if (found && !found.has(chapter.id)) continue
    if (run !== null && run !== shownRun) {
      rows.push({ id: `group:${chapter.id}`, groupTitle: chapter.groupTitle ?? '', firstId: run })
    }
    shownRun = run
    for (let index = start; index < end; index++) {
      const entry = entries[index]!
      if (!found || found.has(entry.id)) rows.push(entry)
    }
  }
  return rows
}

/** The entries that match, and all that they lie inside of; null when everything is wanted. */
function findEntries(entries: readonly ReaderDirectoryEntry[], query: string): ReadonlySet<string> | null {
  if (query === '') return null
  const wantedNumber = /^\d+$/.test(query) ? Number(query) : 0
  const found = new Set<string>()
  for (const entry of entries.toReversed()) {
    const matches =
      (entry.number > 0 && entry.number === wantedNumber) ||
      entry.title.toLowerCase().includes(query) ||
      entry.groupTitle?.toLowerCase().includes(query)
    if (matches) found.add(entry.id)
    if (entry.parentId !== null && found.has(entry.id)) found.add(entry.parentId)
  }
  return found
}

/**
 * Where each chapter begins, with all that lies inside it behind it; and the first chapter of the uninterrupted row of
 * chapters from the same volume that it belongs to.
 */
function chaptersOf(entries: readonly ReaderDirectoryEntry[]) {
  const chapters: { start: number; run: string | null }[] = []
  let volume: string | null = null
  let run: string | null = null
  entries.forEach(({ id, groupTitle, parentId }, start) => {
    if (parentId !== null) return
    if (groupTitle !== volume) run = groupTitle ? id : null
    volume = groupTitle
    chapters.push({ start, run })
  })
  return chapters
}
