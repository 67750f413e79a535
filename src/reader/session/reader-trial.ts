import { computed, type ReadonlySignal } from '@preact/signals'
import { readerTrialBoundaryLabel } from '../../common/works/trial-boundary-label'
import type { VarnelReaderText } from '../../text/groups/reader/reader-text'
import type { ReaderCore } from './reader-core'
import { isTrialChapter } from './reader-directory'

/** A free preview: how far it goes, and what the reader can do at its end. */
export class ReaderTrial {
  constructor(private readonly core: ReaderCore) {}

  /** The reader came to a closed chapter, and there is no text before it either. */
  readonly isLockedLanding: ReadonlySignal<boolean> = computed(
    () => this.core.barrier.value !== null && !this.core.chapter.value && !this.core.isLoading.value,
  )

  /** The preview ended where the whole work does. */
  readonly isWholeWorkFinished: ReadonlySignal<boolean> = computed(() => {
    const last = this.core.pages.chapters.value.at(-1)?.item
    if (!last || !isTrialChapter(last)) return false
    const goesOn = last.nextAnchor !== null || this.core.directory.next(last.chapterId) !== null
    return last.isTrialEndChapter && !goesOn
  })

  readonly canReturn: ReadonlySignal<boolean> = computed(
    () => !this.isLockedLanding.value || this.core.directory.firstOpen !== null,
  )

  /** Back to what may be read. */
  readonly return = (): void => {
    const first = this.isLockedLanding.peek() ? this.core.directory.firstOpen : null
    this.core.setBarrier(null)
    if (first) void this.core.goTo({ chapterId: first.chapterId, spot: 'start' })
  }

  boundaryLabel(text: VarnelReaderText): string | null {
    const chapter = this.core.chapter.value
    return chapter && readerTrialBoundaryLabel(text, chapter.accessStatus, chapter.trialBoundary)
  }
}
