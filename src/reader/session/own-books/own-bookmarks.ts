import { computed, type ReadonlySignal } from '@preact/signals'
import { ReaderAnnotationScope } from '../../../api/reader/annotation-scope'
import type { ReaderBookmark } from '../../../api/reader/bookmark'
import { readerBookmarkSession } from '../../../common/marks/reader-bookmark-session'
import { find } from '../../../core/registry'
import { asFailure } from '../../../platform/failure'
import type { OwnBook } from './own-book'
import { bookmarkPositionOf } from './unit-bookmarks'

/** In own books a bookmark is a unit's, and remembers where in it. */
export class OwnBookmarks {
  private readonly session = find(readerBookmarkSession)
  private readonly scope: ReaderAnnotationScope

  constructor(private readonly core: OwnBook) {
    this.scope = ReaderAnnotationScope.personalBook(core.bookId)
    core.watch(
      () => core.canAnnotate.value,
      (canAnnotate) => canAnnotate && void this.session.ensure(this.scope, { force: true }),
    )
    core.watch(
      () => this.session.failureOf(this.scope),
      (failure) => failure && core.meetRefusal(failure),
    )
    core.watch(
      () => core.isLost.value,
      () => this.session.evict(this.scope),
    )
  }

  readonly onPage: ReadonlySignal<ReaderBookmark | null> = computed(
    () => this.session.within(this.scope, this.unitId)[0] ?? null,
  )

  readonly canToggle: ReadonlySignal<boolean> = computed(
    () => this.core.canAnnotate.value && this.unitId !== '' && !this.session.isPending(this.scope, this.unitId),
  )

  readonly toggle = async (): Promise<'added' | 'removed' | null> => {
    const { core } = this
    const { map, unit } = core.chapter.peek() ?? {}
    if (!unit || !map || !this.canToggle.peek()) return null
    const isMarked = this.onPage.peek() !== null
    const anchor = isMarked || unit.view !== 'source' ? null : core.pages.position.peek()?.anchor
    const position = anchor ? bookmarkPositionOf(map, anchor) : null
    try {
      await this.session.setPersonal({ bookId: core.bookId, unitId: unit.unitId, isMarked: !isMarked, position })
    } catch (thrown) {
      core.meetRefusal(asFailure(thrown))
      throw thrown
    }
    return isMarked ? 'removed' : 'added'
  }

  private get unitId() {
    return this.core.chapter.value?.chapterId ?? ''
  }
}
