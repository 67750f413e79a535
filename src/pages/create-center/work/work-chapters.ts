import { computed, signal } from '@preact/signals'
import type { AuthorChapter } from '../../../api/publishing/author-work'
import { untilGone } from '../../../net/sent'
import type { WorkCore } from './work-core'

/** So many show before the author asks for the ones in the middle. */
const shownFolded = 4

/** The chapters of a work in their order. */
export class WorkChapters {
  readonly isUnfolded = signal(false)

  constructor(private readonly core: WorkCore) {}

  readonly hiddenCount = computed(() => Math.max(0, this.core.chapters.value.length - shownFolded))

  readonly canReorder = computed(() => {
    const { canEdit, chapters, allows } = this.core
    const isOpen = ({ status, allowedActions }: AuthorChapter) =>
      status === 'draft' && allowedActions.includes('reorder_chapter')
    return canEdit.value && allows('reorder_draft_chapters') && chapters.value.every(isOpen)
  })

  canRemove = ({ status, allowedActions }: AuthorChapter): boolean =>
    this.core.canEdit.value && status === 'draft' && allowedActions.includes('delete_chapter')

  toggle = (): void => {
    this.isUnfolded.value = !this.isUnfolded.peek()
  }

  /** By one place, forward or back; shows at once. False when it didn't come to it. */
  move = async (index: number, by: 1 | -1): Promise<boolean> => {
    const { api, workId, isBusy, hasConflict, work } = this.core
    const before = this.core.chapters.peek()
    const [moved, other] = [before[index], before[index + by]]
    if (!this.canReorder.peek() || hasConflict.peek() || isBusy.peek() || !moved || !other) return true
    const after = before.with(index, other).with(index + by, moved)
    const order = after.map(({ chapterId }) => chapterId)
    isBusy.value = true
    this.core.showChapters(after)
    const sent = await this.core.command(
      () => api.reorderChapters(workId, order, work.peek()?.rowVersion ?? 0),
      ({ chapters }) => chapters.every(({ chapterId }, place) => chapterId === order[place]),
    )
    // Where not even the present order could be read.
    if (sent.end !== 'done' && this.core.chapters.peek() === after) this.core.showChapters(before)
    isBusy.value = false
    return sent.end === 'done'
  }

  remove = async ({ chapterId }: AuthorChapter): Promise<boolean> => {
    const { api, workId, isBusy } = this.core
    if (isBusy.peek()) return false
    isBusy.value = true
    const sent = await this.core.command(
      untilGone(() => api.deleteChapter(workId, chapterId)),
      ({ chapters }) => !chapters.some((chapter) => chapter.chapterId === chapterId),
    )
    isBusy.value = false
    return sent.end === 'done'
  }
}
