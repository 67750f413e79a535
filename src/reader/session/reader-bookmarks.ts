import { computed, type ReadonlySignal } from '@preact/signals'
import { ReaderAnnotationScope } from '../../api/reader/annotation-scope'
import type { ReaderBookmark, ReaderBookmarkPosition } from '../../api/reader/bookmark'
import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import { isMarkFor } from '../../common/marks/is-mark-for'
import { readerHighlightPrefix, readerHighlightSuffix } from '../../common/marks/place-highlight'
import { readerBookmarkSession } from '../../common/marks/reader-bookmark-session'
import { isGuest } from '../../core/present-account'
import { find } from '../../core/registry'
import { listenToLifecycle } from '../../platform/app-lifecycle'
import { isReaderScrollPage } from '../engine/body/body-slot'
import { resolveReaderBookmark } from './bookmark-spot'
import type { ReaderCore } from './reader-core'
import { alignUtf16Offset, readerParagraphAt } from './reader-place'

type Chapter = ReaderChapterResponse

/** Marks the page in view, in a way that is found again in every later text and layout. */
export class ReaderBookmarks {
  private readonly session = find(readerBookmarkSession)
  private readonly scope: ReaderAnnotationScope

  constructor(private readonly core: ReaderCore) {
    this.scope = ReaderAnnotationScope.work(core.workId)
    const account = () => isGuest()
    // Others may have been made since on another device.
    const load = () => void (isGuest() || this.session.ensure(this.scope, { force: true }))
    load()
    core.onClose(listenToLifecycle({ resumed: load }))
    core.watch(account, load)
  }

  /** The bookmark that the page in view carries. */
  readonly onPage: ReadonlySignal<ReaderBookmark | null> = computed(() => {
    const chapter = this.core.chapter.value
    if (!chapter) return null
    return this.session.within(this.scope, chapter.chapterId).find((mark) => this.isInView(mark, chapter)) ?? null
  })

  readonly isPending: ReadonlySignal<boolean> = computed(() =>
    this.session.isPending(this.scope, this.core.chapter.value?.chapterId ?? ''),
  )

  readonly canToggle: ReadonlySignal<boolean> = computed(() => {
    const chapter = this.core.chapter.value
    return chapter !== null && !this.isPending.value && (this.onPage.value !== null || this.canAdd(chapter))
  })

  /** Adds a bookmark to the page in view, or takes its one away. Null when the page was left meanwhile. */
  readonly toggle = async (): Promise<'added' | 'removed' | null> => {
    const { core, session, scope } = this
    const [chapter, place] = [core.chapter.peek(), core.pages.location.peek()?.page]
    if (!chapter || isGuest() || this.isPending.peek()) return null
    const [isOpen, wasMarked] = [core.guard(), this.onPage.peek() !== null]
    // In a tunnel those will do that are known.
    if (!session.hasLoaded(scope)) {
      await session.ensure(scope, { force: true })
      const failure = session.failureOf(scope)
      if (failure) throw failure
    }
    const isSamePage = core.chapter.peek() === chapter && core.pages.location.peek()?.page === place
    if (!isOpen() || !isSamePage || !this.canToggle.peek() || !chapter.locale) return null
    const existing = this.onPage.peek()
    // What the reader wanted is so already: the list has come only now.
    if ((existing !== null) !== wasMarked) return wasMarked ? 'removed' : 'added'
    const position = existing ? null : this.positionIn(chapter)
    const { chapterId, locale } = chapter
    await session.change({ workId: core.workId, chapterId, locale, position, existing })
    return existing ? 'removed' : 'added'
  }

  private isInView({ locale, position }: ReaderBookmark, chapter: Chapter): boolean {
    if (!isMarkFor(position?.sourceLocale ?? locale, chapter.locale)) return false
    if (!position) return this.isChapterStart()
    const { projectionId } = position
    if (projectionId && chapter.projectionId && projectionId !== chapter.projectionId) return false
    const anchor = resolveReaderBookmark(chapter, position)
    return anchor !== null && this.core.pages.isInView(anchor)
  }

  private canAdd(chapter: Chapter): boolean {
    if (this.session.canBookmarkPositions) return this.isHeadingAlone() || this.positionIn(chapter) !== null
    const marks = this.session.within(this.scope, chapter.chapterId)
    return !marks.some(({ locale }) => isMarkFor(locale, chapter.locale))
  }

  /** Where a bookmark of the chapter as a whole lies: by its heading, also where that stands on a page of its own. */
  private isChapterStart(): boolean {
    const page = this.core.pages.location.value?.page
    if (isReaderScrollPage(page)) return this.core.pages.isInView({ paragraphIndex: 0, charStart: 0 })
    return page?.isChapterStart === true
  }

  /** The chapter's heading stands on a page of its own. */
  private isHeadingAlone(): boolean {
    const page = this.core.pages.location.value?.page
    return Boolean(page?.heading) && page?.paragraphs.length === 0
  }

  private positionIn(chapter: Chapter): ReaderBookmarkPosition | null {
    const { locale, projectionId, sourceVersion } = chapter
    const anchor = this.core.pages.position.value?.anchor
    if (!locale || !anchor || this.isHeadingAlone()) return null
    const paragraph = readerParagraphAt(chapter, anchor.paragraphIndex)
    if (!paragraph?.paragraphId) return null
    const { paragraphId, paragraphIndex, body, contentHash } = paragraph
    const offset = alignUtf16Offset(body, anchor.charStart)
    return {
      paragraphId,
      paragraphIndex,
      offset,
      sourceLocale: locale,
      textPrefix: readerHighlightPrefix(body, offset),
      textSuffix: readerHighlightSuffix(body, offset),
      paragraphContentHash: contentHash,
      projectionId,
      sourceVersion,
    }
  }
}
