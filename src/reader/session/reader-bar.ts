import { computed, type ReadonlySignal, signal } from '@preact/signals'
import { VarnelTypographyLocale } from '../../ui/type/typography-locale'
import { ReaderPageAnchor } from '../engine/values/page-anchor'
import type { TextDirection } from '../look/text-style'
import type { OpenBook } from './open-book'
import { resolveReaderProgressTarget } from './progress-target'
import { isTrialChapter } from './reader-directory'
import { almostAll, type ReaderPosition, readerShareOf, readerSpotAtShare } from './reader-place'

/** Why the bar ends before the work does. */
export type ReaderProgressBoundaryKind = 'none' | 'untranslated' | 'trial'

export interface ReaderProgressChapter {
  /** 0 for a chapter that isn't counted. */
  readonly displayNumber: number
  readonly title: string
  readonly direction: TextDirection | undefined
}

/** How far the reader can go in a book. */
export interface ReaderReach {
  /** The last chapter before one that is closed or has no text yet; -1 when the first is. */
  readonly lastReachable: ReadonlySignal<number>
  readonly boundaryKind: ReadonlySignal<ReaderProgressBoundaryKind>
}

/** Where the reader is in the whole book, and the way back from a long jump. */
export class ReaderBar {
  /** Where the reader was before the first of several jumps. */
  private readonly before = signal<ReaderPosition | null>(null)
  /** Where a jump leads that is under way. */
  private readonly goal = signal<number | null>(null)
  /** Where the reader was last. */
  private readonly held = signal(0)
  /** From which side the text runs and its pages turn; it stays while another text is on its way. */
  readonly direction = signal<TextDirection | undefined>(undefined)

  constructor(
    private readonly core: OpenBook,
    private readonly reach: ReaderReach,
  ) {
    core.onClear(() => {
      this.before.value = null
    })
    core.watch(
      () => this.reached.value,
      (reached) => {
        if (reached !== null) this.held.value = reached
      },
    )
    core.watch(
      () => core.chapter.value,
      (chapter) => {
        if (chapter) this.direction.value = VarnelTypographyLocale.directionOfTag(chapter.locale)
      },
    )
  }

  /** From 0 to 1; null while the text that is wanted is on its way. */
  private readonly reached = computed(() => {
    const { directory, pages, chapter, isLoading } = this.core
    const [shown, position] = [chapter.value, pages.position.value]
    const index = directory.positionOf(shown?.chapterId)
    const isComing = isLoading.value || (position === null && shown !== null && shown.paragraphs.length > 0)
    if (index < 0 || !shown || isComing) return null
    return Math.min((index + (position ? readerShareOf(shown, position) : 0)) / directory.chapters.value.length, 1)
  })

  /** From 0 to 1. It doesn't leap about while a text is on its way. */
  readonly ratio: ReadonlySignal<number> = computed(() => this.goal.value ?? this.reached.value ?? this.held.value)

  readonly chapterIndex: ReadonlySignal<number> = computed(() => {
    const { directory, chapter } = this.core
    const index = directory.positionOf(chapter.value?.chapterId)
    return index < 0 ? Math.floor(this.held.value * directory.chapters.value.length) : index
  })

  get lastReachable(): ReadonlySignal<number> {
    return this.reach.lastReachable
  }

  get boundaryKind(): ReadonlySignal<ReaderProgressBoundaryKind> {
    return this.reach.boundaryKind
  }

  readonly chapterAt = (index: number): ReaderProgressChapter => {
    const { chapters, displayNumbers } = this.core.directory
    const chapter = chapters.value[index]
    return {
      displayNumber: displayNumbers.value.get(chapter?.chapterId ?? '') ?? 0,
      title: chapter?.title ?? '',
      direction: VarnelTypographyLocale.directionOfTag(chapter?.locale ?? null),
    }
  }

  readonly jumpTo = async (ratio: number): Promise<void> => {
    const { directory, pages, chapter } = this.core
    const chapters = directory.chapters.peek()
    const last = this.lastReachable.peek()
    if (last < 0 || !(ratio >= 0 && ratio * chapters.length <= last + 1 + 1e-5)) return
    const { index, fraction } = resolveReaderProgressTarget(chapters.length, last, ratio)
    const target = chapters[index]
    if (!target) return
    const spot = readerSpotAtShare(fraction)
    const shown = chapter.peek()
    const known = shown?.chapterId === target.chapterId && typeof spot === 'function' ? spot(shown) : spot
    if (typeof known === 'object' && pages.isInView(known)) return
    const isFinished = fraction >= almostAll && !isTrialChapter(shown)
    this.rememberPlace()
    this.held.value = this.goal.value = ratio
    await this.core.goTo({ chapterId: target.chapterId, spot, isFinished })
    // Another jump may be under way by now.
    if (this.goal.peek() === ratio) this.goal.value = null
  }

  /** Said before a long jump: the way back leads here. */
  readonly rememberPlace = (): void => {
    this.before.value ??= this.core.pages.position.peek()
  }

  readonly canReturn: ReadonlySignal<boolean> = computed(() => {
    const [before, now] = [this.before.value, this.core.pages.position.value]
    return before !== null && !isSamePosition(before, now) && !this.isOnPageInView(before)
  })

  readonly return = (): void => {
    const before = this.before.peek()
    if (!before) return
    this.before.value = null
    const { chapterId, anchor, isFinished } = before
    void this.core.goTo({ chapterId, isFinished, spot: isFinished ? 'end' : anchor })
  }

  private isOnPageInView({ chapterId, anchor, isFinished }: ReaderPosition): boolean {
    const { pages } = this.core
    const now = pages.position.value
    return now?.chapterId === chapterId && now.isFinished === isFinished && pages.isInView(anchor)
  }
}

const isSamePosition = (a: ReaderPosition, b: ReaderPosition | null) =>
  a.chapterId === b?.chapterId && a.isFinished === b.isFinished && ReaderPageAnchor.isSame(a.anchor, b.anchor)
