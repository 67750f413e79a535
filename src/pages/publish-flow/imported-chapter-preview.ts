import { type ReadonlySignal, signal } from '@preact/signals'
import type {
  AuthorImportChapter,
  AuthorImportChapterBody,
  AuthorImportSession,
} from '../../api/publishing/author-import'
import { authorImportApi } from '../../api/publishing/author-import-api'
import { Latest } from '../../core/latest'
import { find } from '../../core/registry'
import type { PublishCore } from './publish-core'

/** One of an imported book's chapters, as readers will see it. */
export class ImportedChapterPreview {
  private readonly loads: Latest
  readonly index = signal(0)
  readonly chapter = signal<AuthorImportChapterBody | null>(null)

  constructor(
    core: PublishCore,
    private readonly session: ReadonlySignal<AuthorImportSession | null>,
    private readonly selected: () => readonly AuthorImportChapter[],
  ) {
    this.loads = new Latest(core.life)
  }

  get isLoading(): ReadonlySignal<boolean> {
    return this.loads.busy
  }

  select = async (wanted: number): Promise<void> => {
    const session = this.session.peek()
    const chapters = this.selected()
    if (!session || chapters.length === 0) return
    const index = Math.min(Math.max(wanted, 0), chapters.length - 1)
    const { chapterDraftId } = chapters[index]!
    this.index.value = index
    if (this.chapter.peek()?.chapterDraftId === chapterDraftId) return
    this.chapter.value = null
    await this.loads.run(find(authorImportApi).chapter(session.sessionId, chapterDraftId).ask, (chapter) => {
      this.chapter.value = chapter
    })
  }

  clear(): void {
    this.loads.drop()
    this.index.value = 0
    this.chapter.value = null
  }
}
