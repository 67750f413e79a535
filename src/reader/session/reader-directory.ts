import { computed, type ReadonlySignal, signal } from '@preact/signals'
import { ReaderAccessStatus, type ReaderTrialBoundary } from '../../api/reader/chapter/chapter-access'
import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import {
  chapterDisplayNumbers,
  type ReaderWorkChapter,
  type ReaderWorkDetailResponse,
} from '../../api/works/reader-work'
import type { ReaderPages } from './reader-pages'

type Work = ReaderWorkDetailResponse

export const isTrialChapter = (chapter: Pick<ReaderChapterResponse, 'accessStatus'> | null | undefined): boolean =>
  chapter?.accessStatus === ReaderAccessStatus.trial

/** The chapters of the open work in their order, and which of them the reader may open. */
export class ReaderDirectory {
  /** Chapters that the server has refused, whatever the directory says of them. */
  private readonly refused = signal<ReadonlySet<string>>(new Set())

  constructor(
    private readonly work: ReadonlySignal<Work | null>,
    private readonly pages: ReaderPages,
  ) {}

  readonly chapters: ReadonlySignal<readonly ReaderWorkChapter[]> = computed(() => this.work.value?.chapters ?? [])

  private readonly positions = computed(() => {
    const entries = this.chapters.value.map(({ chapterId }, position) => [chapterId, position] as const)
    // The first counts where an id comes twice.
    return new Map(entries.reverse())
  })

  /** What is printed before each title; 0 for prefaces and the like. */
  readonly displayNumbers: ReadonlySignal<ReadonlyMap<string, number>> = computed(() =>
    chapterDisplayNumbers(this.chapters.value),
  )

  /** Its place among the chapters, from 0; -1 when it isn't one of them. */
  positionOf = (chapterId: string | null | undefined): number => this.positions.value.get(chapterId || '') ?? -1

  /** How much of a chapter has been read, when the server says so much of the whole work. */
  shareOf(chapterId: string, progressRatio: number): number {
    const share = progressRatio * this.chapters.peek().length - this.positionOf(chapterId)
    return Math.min(Math.max(share, 0), 1)
  }

  find = (chapterId: string | null | undefined): ReaderWorkChapter | null =>
    this.chapters.value[this.positionOf(chapterId)] ?? null

  refuse(chapterId: string): void {
    this.refused.value = new Set([...this.refused.value, chapterId])
  }

  forget(): void {
    this.refused.value = new Set()
  }

  isLocked = ({ chapterId, locked }: ReaderWorkChapter): boolean => locked || this.refused.value.has(chapterId)

  /** Whether the reader may open it. Who reads a trial doesn't get beyond its end. */
  canOpen = (chapter: ReaderWorkChapter): boolean => {
    if (this.isLocked(chapter)) return false
    const shown = this.pages.chapter.value
    if (!shown || !isTrialChapter(shown)) return true
    const slices = this.pages.chapters.value
    if (slices.some(({ chapterId }) => chapterId === chapter.chapterId)) return true
    const position = this.positionOf(chapter.chapterId)
    const end = this.positionOf((slices.at(-1)?.item.trialEnd ?? shown.trialEnd)?.chapterId)
    return end >= 0 ? position <= end : isWithin(shown.trialBoundary, position)
  }

  /** The chapter that follows, when the reader may go on to it. */
  next(chapterId: string | null | undefined): ReaderWorkChapter | null {
    const position = this.positionOf(chapterId)
    const next = position < 0 ? undefined : this.chapters.value[position + 1]
    if (!next || this.isLocked(next)) return null
    const shown = this.pages.find(chapterId ?? '')
    if (!shown || !isTrialChapter(shown)) return next
    if (shown.isTrialEndChapter) return null
    const end = this.positionOf(shown.trialEnd?.chapterId)
    if (end >= 0 && end <= position) return null
    return isWithin(shown.trialBoundary, position + 1) ? next : null
  }

  previous(chapterId: string | null | undefined): ReaderWorkChapter | null {
    const previous = this.chapters.value[this.positionOf(chapterId) - 1]
    return previous && this.canOpen(previous) ? previous : null
  }

  /** The chapter behind this one when it is there but closed: what a purchase would open. */
  lockedBehind(chapterId: string | null | undefined): ReaderWorkChapter | null {
    const position = this.positionOf(chapterId)
    const next = position < 0 ? undefined : this.chapters.value[position + 1]
    return next && this.isLocked(next) ? next : null
  }

  /** Where a reader ends up who asked for a closed chapter: the nearest open one before it, a preface only if need be. */
  lastOpenBefore(chapterId: string): string | null {
    const before = this.chapters.value.slice(0, Math.max(this.positionOf(chapterId), 0))
    const open = before.filter((chapter) => !this.isLocked(chapter) && chapter.chapterId !== '')
    const found = open.findLast(({ role }) => role === 'body') ?? open.at(-1) ?? this.firstOpen
    return found?.chapterId ?? null
  }

  get firstOpen(): ReaderWorkChapter | null {
    const open = this.chapters.value.filter((chapter) => chapter.chapterId !== '' && this.canOpen(chapter))
    return open.find(({ role }) => role === 'body') ?? open[0] ?? null
  }
}

function isWithin(boundary: ReaderTrialBoundary | null, position: number): boolean {
  if (boundary?.mode === 'characters') return true
  return boundary?.mode === 'chapters' && boundary.value !== null && position >= 0 && position < boundary.value
}
