import { batch, type ReadonlySignal, signal } from '@preact/signals'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { ReaderAnnotationOptions, type ReaderMentionDisplay } from '../look/annotation-options'
import { ReaderReadingOptions } from '../look/reading-options'
import { readerReadingOptions, saveReaderReadingOptions } from '../look/reading-options-storage'
import type { OpenBook } from './open-book'

export type ReaderPanel = 'directory' | 'annotation' | 'settings' | 'appearance'

export type ReaderSettingsSection = 'root' | 'fontFamily' | 'firstLineIndent' | 'pageTurn' | 'explainMarks' | 'edition'

/** What lies over the text: the bars that a tap brings, one open panel, and the settings that the panels change. */
export class ReaderPanels {
  private readonly storage = find(localStorageService)
  private readonly chrome = signal(false)
  private readonly open = signal<ReaderPanel | null>(null)
  private readonly openSection = signal<ReaderSettingsSection>('root')
  private readonly options = signal(readerReadingOptions(this.storage))
  private readonly annotations = signal(ReaderAnnotationOptions.defaults)
  private readonly tabOfAnnotations = signal(0)
  /** The bars came by themselves, since there is no text to look at. */
  private isForEmpty = false

  constructor(core: OpenBook) {
    core.onClear(() => {
      this.open.value = null
      this.openSection.value = 'root'
    })
    const isEmpty = () =>
      !core.isLoading.value && (core.failure.value !== null || !core.chapter.value?.paragraphs.length)
    core.watch(isEmpty, (isEmpty) => this.accompany(isEmpty))
  }

  get isChromeVisible(): ReadonlySignal<boolean> {
    return this.chrome
  }

  get panel(): ReadonlySignal<ReaderPanel | null> {
    return this.open
  }

  get section(): ReadonlySignal<ReaderSettingsSection> {
    return this.openSection
  }

  get readingOptions(): ReadonlySignal<ReaderReadingOptions> {
    return this.options
  }

  get annotationOptions(): ReadonlySignal<ReaderAnnotationOptions> {
    return this.annotations
  }

  /** What the panel of notes shows: notes on the text, terms, or the reader's own marks. */
  get annotationTab(): ReadonlySignal<number> {
    return this.tabOfAnnotations
  }

  readonly selectAnnotationTab = (index: number): void => {
    this.tabOfAnnotations.value = index
  }

  readonly toggleChrome = (): void => {
    this.isForEmpty = false
    batch(() => {
      this.chrome.value = !this.chrome.peek()
      if (!this.chrome.peek()) this.close()
    })
  }

  /** Opens a panel, or closes it when it is open. */
  readonly toggle = (panel: ReaderPanel): void => {
    this.isForEmpty = false
    batch(() => {
      this.open.value = this.open.peek() === panel ? null : panel
      this.openSection.value = 'root'
    })
  }

  readonly close = (): void => {
    batch(() => {
      this.open.value = null
      this.openSection.value = 'root'
    })
  }

  /** One step back: out of a section of the settings, then out of the panel. Returns whether there was a step. */
  readonly back = (): boolean => {
    const panel = this.open.peek()
    if (!panel) return false
    if (panel === 'settings' && this.openSection.peek() !== 'root') this.openSection.value = 'root'
    else this.close()
    return true
  }

  readonly showSection = (section: ReaderSettingsSection): void => {
    this.openSection.value = section
  }

  readonly setReadingOptions = (options: ReaderReadingOptions): void => {
    if (ReaderReadingOptions.equals(options, this.options.peek())) return
    this.options.value = options
    saveReaderReadingOptions(this.storage, options)
  }

  readonly setMentionDisplay = (mentionDisplay: ReaderMentionDisplay): void => {
    if (mentionDisplay !== this.annotations.peek().mentionDisplay) this.annotations.value = { mentionDisplay }
  }

  /** Without text there has to be a way out in sight. */
  private accompany(isEmpty: boolean) {
    if (isEmpty && !this.chrome.peek()) {
      this.chrome.value = true
      this.isForEmpty = true
    } else if (!isEmpty && this.isForEmpty && !this.open.peek()) {
      this.chrome.value = false
      this.isForEmpty = false
    }
  }
}
