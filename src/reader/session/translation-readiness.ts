import { computed, type ReadonlySignal, signal } from '@preact/signals'
import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import type { ReaderWorkChapter, ReaderWorkDetailResponse } from '../../api/works/reader-work'
import { VarnelLocaleTag } from '../../text/locale-tag'
import type { ReaderProgressBoundaryKind, ReaderReach } from './reader-bar'
import type { ReaderCore } from './reader-core'

type Chapter = ReaderChapterResponse

/** What has been learnt of a chapter's translation since the reader opened the work. */
interface Finding {
  /** A finished text was seen, or the directory speaks of one. */
  readonly isReady: boolean
  /** The newest version of the source that a finished text was seen of. */
  readonly version: number
  /**
   * While the directory says that there is no finished text: only one of a newer source counts. 0 takes any that the
   * server sends now; null asks for no proof.
   */
  readonly provenAbove: number | null
}

const nothing: Finding = { isReady: false, version: 0, provenAbove: null }

/** Two tags of one language have the same key; null for no tag. */
export const languageKeyOf = (tag: string | null | undefined): string | null =>
  tag?.trim() ? VarnelLocaleTag.languageNameKey(VarnelLocaleTag.parse(tag)) : null

/** A text that was made for the reader's language, not the source in its place. */
export const isTranslated = ({ mode, projectionStatus, paragraphs }: Chapter): boolean =>
  paragraphs.length > 0 && mode !== 'source' && projectionStatus !== 'source_fallback'

/**
 * Which chapters can be read in the reader's language. The directory lags behind the chapters, and old answers behind the
 * directory: what counts is the newest that either has said.
 */
export class TranslationReadiness implements ReaderReach {
  private readonly findings = signal<ReadonlyMap<string, Finding>>(new Map())
  private language: string | null = null

  constructor(
    private readonly core: ReaderCore,
    /** The language that is read, where it is known. */
    private readonly target: ReadonlySignal<string | null>,
  ) {
    core.watch(
      () => core.work.value,
      (work) => work && this.readDirectory(work),
    )
    core.watch(
      () => core.pages.chapters.value,
      (slices) => {
        for (const { item } of slices) this.notice(item)
      },
    )
    core.onClear(() => {
      this.findings.value = new Map()
    })
  }

  /** Whether the work is read in another language than its own. */
  readonly isTranslation: ReadonlySignal<boolean> = computed(() => {
    const [source, target] = [this.core.work.value?.sourceLocale, this.target.value].map(languageKeyOf)
    return this.core.edition.value.mode !== 'source' && source !== target && Boolean(source && target)
  })

  /** Whether there is something to read for whoever goes there. */
  isReady(chapter: ReaderWorkChapter): boolean {
    if (!this.core.directory.canOpen(chapter)) return false
    if (!this.isTranslation.value || this.findings.value.get(chapter.chapterId)?.isReady) return true
    if (chapter.bodyReady !== null) return chapter.bodyReady
    const shown = this.core.pages.chapters.value.find(({ chapterId }) => chapterId === chapter.chapterId)
    return shown !== undefined && isTranslated(shown.item)
  }

  readonly lastReachable: ReadonlySignal<number> = computed(() => {
    const chapters = this.core.directory.chapters.value
    const stop = chapters.findIndex((chapter) => !this.isReady(chapter))
    return (stop < 0 ? chapters.length : stop) - 1
  })

  readonly boundaryKind: ReadonlySignal<ReaderProgressBoundaryKind> = computed(() => {
    const next = this.core.directory.chapters.value[this.lastReachable.value + 1]
    if (!next) return 'none'
    return this.core.directory.canOpen(next) ? 'untranslated' : 'trial'
  })

  /** Whether the last answer for a chapter may be taken for the finished translation. */
  accepts(answer: Chapter): boolean {
    if (!answer.isReadable) return false
    if (!this.isTranslation.peek() || answer.mode === 'source') return true
    const { chapterId, locale, sourceVersion } = answer
    const proof = this.findings.peek().get(chapterId)?.provenAbove ?? null
    if (proof === null && this.core.directory.find(chapterId)?.bodyReady !== false) return true
    const [target, language] = [this.target.peek(), locale].map(languageKeyOf)
    const isOther = target && language && target !== language
    const isNews = this.core.source.isNewerThanDirectory(chapterId)
    return isNews && isTranslated(answer) && !isOther && (!proof || (sourceVersion ?? 0) > proof)
  }

  /** A finished text that is shown is ready, whatever the directory says. */
  notice(chapter: Chapter): void {
    if (!this.isTranslation.peek() || !isTranslated(chapter) || !this.accepts(chapter)) return
    const { chapterId, sourceVersion } = chapter
    const { version } = this.findings.peek().get(chapterId) ?? nothing
    const finding = { isReady: true, version: Math.max(version, sourceVersion ?? 0), provenAbove: null }
    this.findings.value = new Map([...this.findings.peek(), [chapterId, finding]])
  }

  private readDirectory({ locale, chapters }: ReaderWorkDetailResponse) {
    const language = languageKeyOf(locale ?? this.target.peek())
    if (language !== null && language !== this.language) {
      this.language = language
      this.findings.value = new Map()
    }
    if (!this.isTranslation.peek()) return
    const former = this.findings.peek()
    this.findings.value = new Map(
      chapters.map((chapter) => [chapter.chapterId, this.learn(former.get(chapter.chapterId) ?? nothing, chapter)]),
    )
  }

  private learn(former: Finding, { chapterId, bodyReady, sourceVersion }: ReaderWorkChapter): Finding {
    if (bodyReady === null) return former
    if (bodyReady) return { ...former, isReady: true, provenAbove: null }
    const shown = this.core.pages.find(chapterId)
    // Only a text proves that there was one: an empty answer waits for it.
    const isProof = shown && isTranslated(shown) && languageKeyOf(shown.locale) === this.language
    const seen = Math.max(former.version, isProof ? (shown.sourceVersion ?? 0) : 0, (sourceVersion ?? 0) - 1)
    const needsProof = former.isReady || seen > 0 || former.provenAbove !== null
    const floor = Math.max(seen, former.provenAbove ?? 0, former.isReady ? 1 : 0)
    return { isReady: false, version: former.version, provenAbove: needsProof ? floor : null }
  }
}
