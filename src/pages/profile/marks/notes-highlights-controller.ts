import { computed, signal } from '@preact/signals'
import type { ReaderHighlight } from '../../../api/reader/highlight'
import { readerHighlightApi } from '../../../api/reader/reader-highlight-api'
import { PagedList } from '../../../common/lists/paged-list'
import { mergeHighlightGroups } from '../../../common/marks/merge-highlight-groups'
import { readerBookmarkSession } from '../../../common/marks/reader-bookmark-session'
import { readerHighlightSession } from '../../../common/marks/reader-highlight-session'
import { find } from '../../../core/registry'
import { PageController } from '../../../navigation/page-controller'
import { exportHighlights } from './export-highlights'

const exportPage = 200
const mostExportPages = 20

/** What the reader has highlighted, also of one work alone, and their bookmarks. */
export class NotesHighlightsController extends PageController {
  private readonly api = find(readerHighlightApi)
  /** The works that have shown up so far, with their titles. */
  private readonly seenWorks = new Map<string, string>()
  readonly tab = signal<'highlights' | 'bookmarks'>('highlights')
  readonly workId = signal<string | null>(null)
  readonly isExporting = signal(false)

  private readonly records = new PagedList(
    this.latest(() => this.workId.value),
    (cursor) => this.api.list({ cursor, includePersonal: true, workId: this.workId.peek() ?? undefined }),
    ({ highlightId }: ReaderHighlight) => highlightId,
    { keepsLength: true },
  )
  /** A highlight over several paragraphs is one, also when its parts come on two pages. */
  readonly highlights = {
    ...this.records,
    items: computed(() => mergeHighlightGroups(this.records.items.value)),
    end: this.records.end,
    clear: () => this.records.clear(),
  }

  readonly bookmarks = new PagedList(
    this.latest(),
    (cursor) => ({ kept: () => null, ask: () => this.api.bookmarks({ cursor, includePersonal: true }) }),
    (it) => it.bookmarkId || [it.workId, it.chapterId, it.locale, it.personalBookId, it.personalUnitId].join(' '),
    { startsLater: true },
  )

  constructor() {
    super()
    this.watch(
      () => find(readerHighlightSession).revision.value,
      () => void this.records.refresh(),
    )
    this.watch(
      () => find(readerBookmarkSession).revision.value,
      () => void (this.tab.peek() === 'bookmarks' && this.bookmarks.refresh()),
    )
  }

  readonly summary = computed(() => {
    const first = this.records.first.value
    const notes = first?.noteCount ?? this.highlights.items.value.filter(({ hasNote }) => hasNote).length
    return first && { highlights: first.total, notes }
  })

  /** None while there is nothing to choose between. */
  readonly works = computed((): readonly (readonly [id: string, title: string])[] => {
    for (const { workId, workTitle } of this.records.items.value) {
      if (workId !== '' && workTitle.trim() !== '' && !this.seenWorks.has(workId)) this.seenWorks.set(workId, workTitle)
    }
    return this.seenWorks.size > 1 || this.workId.value !== null ? [...this.seenWorks] : []
  })

  selectTab = (tab: 'highlights' | 'bookmarks'): void => {
    this.tab.value = tab
    if (tab === 'bookmarks') void this.bookmarks.load()
  }

  selectWork = (workId: string | null): void => {
    if (workId === this.workId.peek()) return
    this.workId.value = workId
    this.records.clear()
    void this.records.load()
  }

  export = async (): Promise<void> => {
    if (this.isExporting.peek()) return
    this.isExporting.value = true
    await exportHighlights(this.gather)
    this.isExporting.value = false
  }

  private gather = async () => {
    const records: ReaderHighlight[] = []
    const workId = this.workId.peek() ?? undefined
    let cursor: string | null = null
    for (let page = 0; page < mostExportPages; page++) {
      const query = { cursor, includePersonal: true, limit: exportPage, workId }
      const answer: Awaited<ReturnType<ReturnType<typeof this.api.list>['ask']>> = await this.api.list(query).ask()
      records.push(...answer.items)
      cursor = answer.nextCursor
      if (cursor === null) break
    }
    return { highlights: mergeHighlightGroups(records), isCut: cursor !== null }
  }
}
