import { batch, computed, type ReadonlySignal, signal } from '@preact/signals'
import type { ReaderChapterResponse } from '../../api/reader/chapter/chapter-response'
import { type ReaderEdition, readerChapterApi } from '../../api/reader/reader-chapter-api'
import { readerWorkApi } from '../../api/works/reader-work-api'
import { find } from '../../core/registry'
import { insistently } from '../../net/sent'
import { asFailure, type Failure } from '../../platform/failure'
import { i18nService } from '../../text/i18n-service'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { isAccessDenied } from './reader-access'
import type { ReaderCore } from './reader-core'
import { readerSpotAtParagraph } from './reader-place'
import type { ReaderTurns } from './reader-turns'
import { hasSameContent } from './same-content'
import { shownFailure } from './shown-failure'
import { isTranslated, languageKeyOf, TranslationReadiness } from './translation-readiness'
import { TranslationWait } from './translation-wait'

type Chapter = ReaderChapterResponse

export type ReaderTranslationBanner = 'ready' | 'stopped' | 'translating' | 'failed'

interface EditionChoice {
  readonly chapterId: string
  readonly candidateId?: string
  readonly locale?: string
  readonly isSource?: boolean
}

interface BringOptions {
  /** A refusal concerns only the text that is asked for, not the reader's right to the work. */
  readonly maySayNo?: boolean
}

/** In which text the work is read, and what happens until a translation is there. */
export class ReaderTranslations {
  private readonly api = find(readerChapterApi)
  private readonly busy = signal(false)
  private readonly trouble = signal<Failure | null>(null)
  /** The language that was read before the reader went over to the source. */
  private readonly formerTarget = signal<string | null>(null)
  /** Rises with each chapter that comes into view, and with each wish: a text on its way for the last one is dropped. */
  private visit = 0
  private readonly wait: TranslationWait
  readonly readiness: TranslationReadiness

  constructor(
    private readonly core: ReaderCore,
    private readonly turns: ReaderTurns,
    isSeen: () => boolean,
  ) {
    this.readiness = new TranslationReadiness(core, this.targetLocale)
    this.wait = new TranslationWait(core, turns, { isShowingSource: this.isShowingSource, isSeen })
    core.refresh.holdsBack = this.holdsBack
    core.watch(() => core.chapter.value?.chapterId, this.startAnew)
    core.onClear(this.startAnew)
  }

  readonly isShowingSource: ReadonlySignal<boolean> = computed(
    () => this.core.edition.value.mode === 'source' || this.core.chapter.value?.mode === 'source',
  )

  /** The language that the work is translated into for this reader. */
  readonly targetLocale: ReadonlySignal<string | null> = computed(() => {
    const { edition, work, chapter } = this.core
    const shown = this.isShowingSource.value ? null : chapter.value?.locale?.trim()
    return edition.value.locale ?? (work.value?.locale?.trim() || shown || this.formerTarget.value)
  })

  readonly canSwitchSource: ReadonlySignal<boolean> = computed(() => {
    const source = languageKeyOf(this.core.work.value?.sourceLocale)
    const target = languageKeyOf(this.targetLocale.value)
    return source !== null && target !== null && source !== target
  })

  /** The pages hold the original text: the reader chose it, or there is no other. */
  readonly isReadingOriginal: ReadonlySignal<boolean> = computed(
    () => this.isShowingSource.value || !this.canSwitchSource.value,
  )

  /** The chapter has no text yet, since its translation is in the making. */
  readonly isProjecting: ReadonlySignal<boolean> = computed(() => this.core.chapter.value?.isProjecting ?? false)

  readonly isStopped: ReadonlySignal<boolean> = computed(() => this.wait.state.value?.kind === 'stopped')

  /** Another text of the chapter is on its way because the reader wants it. */
  get isBusy(): ReadonlySignal<boolean> {
    return this.busy
  }

  /** Why it didn't come. */
  get failure(): ReadonlySignal<Failure | null> {
    return this.trouble
  }

  /** What stands over a text while there is something to say of its translation. */
  readonly banner: ReadonlySignal<ReaderTranslationBanner | null> = computed(() => {
    const waiting = this.wait.state.value
    const { chapter, edition } = this.core
    if (!waiting || !chapter.value?.paragraphs.length || edition.value.mode === 'source') return null
    if (waiting.kind === 'ready' || waiting.kind === 'stopped') return waiting.kind
    if (!this.isShowingSource.value) return null
    return waiting.kind === 'awaited' ? 'translating' : 'failed'
  })

  /** The language's name as readers know it. */
  get targetLanguageLabel(): string {
    const tag = this.targetLocale.value?.trim() || find(i18nService).localeTag.value
    const language = VarnelSupportedLanguage.fromLocale(tag)
    return language ? VarnelSupportedLanguage.label(language) : tag
  }

  /** The translations that there are of one chapter, and the languages of the work. */
  readonly candidates = (chapterId: string, locale: string | null) => this.api.translationCandidates(chapterId, locale)
  readonly languages = () => find(readerWorkApi).translationLocales(this.core.workId)

  readonly tapBanner = (): void => {
    if (this.wait.state.peek()?.kind === 'ready') this.showReady()
    else if (this.isStopped.peek()) void this.askAgain()
  }

  /** Starts to wait anew. */
  readonly askAgain = async (): Promise<void> => {
    const chapter = this.core.chapter.peek()
    if (!chapter || this.busy.peek()) return
    this.wait.start()
    if (chapter.paragraphs.length > 0) await this.core.refresh.chapter(chapter.chapterId)
    else await this.change(this.core.edition.peek())
  }

  /** Shows the source of this chapter alone; the next one is translated again. */
  readonly readSource = async (): Promise<void> => {
    const former = this.core.chapter.peek()
    if (!former) return
    const { locale } = this.core.edition.peek()
    this.formerTarget.value ??= this.targetLocale.peek()
    await this.bring({ mode: 'source', locale }, (source) => {
      const isReady = isTranslated(former) && this.readiness.accepts(former)
      if (isReady) this.wait.state.value = { kind: 'ready', chapter: former }
      else if (former.isTranslationFailed) this.wait.state.value = { kind: 'failed' }
      this.exchange(source)
    })
  }

  /** Reads the whole work in another text from here on. Fails when the server doesn't give it. */
  readonly selectEdition = async ({ chapterId, candidateId, locale, isSource }: EditionChoice): Promise<void> => {
    if (this.core.chapter.peek()?.chapterId !== chapterId) return
    const isOpen = this.core.guard()
    const visit = this.dropComing()
    if (candidateId) await insistently(() => this.api.chooseTranslation(chapterId, candidateId, locale ?? ''))
    if (!isOpen() || visit !== this.visit) return
    // Who may not read one edition may still read the present one.
    const edition = { mode: isSource ? 'source' : null, locale: locale ?? this.core.source.usualLocale } as const
    await this.change(edition, { maySayNo: true })
    const failure = this.trouble.peek()
    if (failure) throw failure
  }

  private change(edition: ReaderEdition, options?: BringOptions): Promise<void> {
    const former = this.core.edition.peek()
    const take = (chapter: Chapter) => {
      const isOther = edition.mode !== former.mode || edition.locale !== former.locale
      if (isOther) {
        if (former.mode !== 'source') this.formerTarget.value = this.targetLocale.peek()
        this.core.setEdition(edition)
        this.core.pages.keepAround(0, 0)
      }
      this.exchange(chapter)
      this.settle()
      if (isOther) void this.core.refreshWork()
    }
    return this.bring(edition, take, options)
  }

  /** Fetches another text of the chapter in view, and hands it on unless the reader has gone on. */
  private async bring(
    edition: ReaderEdition,
    take: (chapter: Chapter) => void,
    { maySayNo = false }: BringOptions = {},
  ): Promise<void> {
    const { core } = this
    const chapterId = core.chapter.peek()?.chapterId
    if (!chapterId || this.busy.peek()) return
    const [isOpen, visit] = [core.guard(), this.visit]
    const isCurrent = () => isOpen() && visit === this.visit
    this.busy.value = true
    this.trouble.value = null
    try {
      const chapter = await this.api.chapter(core.workId, chapterId, edition)
      if (isCurrent()) batch(() => take(chapter))
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (!isCurrent()) return
      if (isAccessDenied(failure) && !maySayNo) this.core.fail(failure)
      else this.trouble.value = shownFailure(failure)
    } finally {
      if (isCurrent()) this.busy.value = false
    }
  }

  private showReady() {
    const waiting = this.wait.state.peek()
    if (waiting?.kind !== 'ready') return
    this.wait.state.value = null
    this.exchange(waiting.chapter)
  }

  /** The reader stays at the paragraph: the words are others. */
  private exchange(chapter: Chapter) {
    const { paragraphIndex } = this.core.pages.position.peek()?.anchor ?? {}
    this.core.replace(chapter, paragraphIndex === undefined ? undefined : readerSpotAtParagraph(paragraphIndex))
    this.turns.prepare()
  }

  private dropComing(): number {
    this.busy.value = false
    return ++this.visit
  }

  private readonly startAnew = () => {
    batch(() => {
      this.dropComing()
      this.settle()
      this.trouble.value = null
    })
  }

  /** Only a chapter without a text is waited for from the start. */
  private settle() {
    if (this.isProjecting.peek()) this.wait.start()
    else this.wait.state.value = null
  }

  /** Decides on each newer answer for a chapter that is open. */
  private readonly holdsBack = (answer: Chapter, shown: Chapter): boolean => {
    const isInView = shown === this.core.chapter.peek()
    // A text that is there stays until there is another.
    if (!isInView || this.core.edition.peek().mode === 'source')
      return answer.paragraphs.length === 0 && shown.paragraphs.length > 0
    if (answer.paragraphs.length === 0) return this.waitFurther(answer, shown)
    if (isTranslated(answer) && !this.readiness.accepts(answer)) return true
    this.readiness.notice(answer)
    const isAwaited = this.wait.state.peek() !== null || shown.mode === 'source'
    const isHeld = shown.paragraphs.length > 0 && isTranslated(answer) && isAwaited && !hasSameContent(answer, shown)
    this.wait.state.value = isHeld ? { kind: 'ready', chapter: answer } : null
    return isHeld
  }

  /** There is no translation yet, or none to be had. A text that is shown stays. */
  private waitFurther(answer: Chapter, shown: Chapter): boolean {
    if (answer.isProjecting) {
      this.trouble.value = null
      if (!this.wait.isWaiting && this.wait.state.peek()?.kind !== 'ready') this.wait.start()
      return true
    }
    const hasFailed = answer.isTranslationFailed && shown.mode === 'source'
    this.wait.state.value = hasFailed ? { kind: 'failed' } : null
    return shown.paragraphs.length > 0
  }
}
