import { computed, type ReadonlySignal, signal } from '@preact/signals'
import {
  i18nLanguageApi,
  LanguageCatalog,
  LanguageOption,
  languageIn,
  languageNameIn,
} from '../../api/languages/i18n-language-api'
import type { ReaderChapterTranslationCandidate } from '../../api/reader/reader-chapter-api'
import type { TranslationLocale } from '../../api/works/reader-work-api'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { asFailure, type Failure } from '../../platform/failure'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import type { ReaderCore } from './reader-core'
import type { ReaderTranslations } from './reader-translations'
import { languageKeyOf } from './translation-readiness'

type Languages = readonly TranslationLocale[]

interface EditionWish {
  readonly locale?: string
  readonly candidateId?: string
  readonly isSource?: boolean
}

/** The texts in which a chapter can be read, while the reader chooses between them. */
export class ReaderEditions extends PageController {
  private readonly languageLoads = this.latest()
  private readonly versionLoads = this.latest()
  private readonly all = signal<Languages>([])
  private readonly opened = signal<string | null>(null)
  private readonly found = signal<readonly ReaderChapterTranslationCandidate[] | null>(null)
  private readonly catalog = signal(LanguageCatalog({}))
  private readonly applying = signal(false)
  private readonly refusal = signal<Failure | null>(null)

  constructor(
    private readonly core: ReaderCore,
    private readonly translations: ReaderTranslations,
    private readonly chapterId: string,
  ) {
    super()
    this.loadLanguages()
    if (this.requested) this.toggle(this.requested)
    // Only names come from there: without it, a language is shown by what the app calls it.
    void this.latest().show(find(i18nLanguageApi).languages(), (catalog) => {
      this.catalog.value = catalog
    })
  }

  readonly loadLanguages = (): void => {
    void this.languageLoads.show(this.translations.languages(), (languages) => {
      this.all.value = languages
    })
  }

  get areLanguagesLoading() {
    return this.languageLoads.busy
  }

  /** None while they are asked for again. */
  readonly languagesFailure = computed(() => (this.languageLoads.busy.value ? null : this.languageLoads.failure.value))

  /** The language whose versions are listed. */
  get expanded(): ReadonlySignal<string | null> {
    return this.opened
  }

  /** Null before they are known. */
  get versions(): ReadonlySignal<readonly ReaderChapterTranslationCandidate[] | null> {
    return this.found
  }

  /** None while they are asked for, be it in another language. */
  readonly versionsFailure = computed(() => (this.versionLoads.busy.value ? null : this.versionLoads.failure.value))

  get isBusy(): ReadonlySignal<boolean> {
    return this.applying
  }

  /** Why the last choice came to nothing. */
  get failure(): ReadonlySignal<Failure | null> {
    return this.refusal
  }

  /** Also where the work was written in the language that it is read in. */
  readonly isSourceShown: ReadonlySignal<boolean> = computed(() => {
    const [shown, source] = [this.core.chapter.value?.locale, this.sourceLocale].map(languageKeyOf)
    return this.translations.isShowingSource.value || shown === source
  })

  get sourceLocale(): string | null {
    return this.core.work.value?.sourceLocale?.trim() || null
  }

  get preferredLocale(): string | null {
    return this.core.preferredLocale.value
  }

  /** Null while the reader hasn't asked for a language of its own. */
  get requested(): string | null {
    const { edition, source } = this.core
    return edition.value.locale === source.usualLocale ? null : edition.value.locale
  }

  /** Whether the preferred language is another text than the original. */
  readonly hasPreferred: ReadonlySignal<boolean> = computed(() => {
    const isOwn = languageKeyOf(this.preferredLocale) === languageKeyOf(this.sourceLocale)
    return !(this.isSourceShown.value && this.requested === null && isOwn)
  })

  /** Languages with something to read, the one that was asked for first. */
  readonly readyLanguages: ReadonlySignal<Languages> = computed(() =>
    this.all.value
      .filter(({ readyCount, locale }) => readyCount > 0 || locale === this.requested)
      .sort((a, b) => Number(b.locale === this.requested) - Number(a.locale === this.requested) || this.byName(a, b)),
  )

  /** Languages into which the work can be translated for the first time. */
  readonly otherLanguages: ReadonlySignal<Languages> = computed(() =>
    this.all.value
      .filter(({ readyCount, locale, allowBody }) => readyCount === 0 && locale !== this.requested && allowBody)
      .sort(this.byName),
  )

  readonly nameOf = (locale: string | null): string => {
    if (!locale) return ''
    const language = VarnelSupportedLanguage.fromLocale(locale)
    return language ? VarnelSupportedLanguage.label(language) : languageNameIn(this.catalog.value, locale)
  }

  /** What the picker of languages lists. */
  get options() {
    return [...this.readyLanguages.value, ...this.otherLanguages.value].map(({ locale }) => {
      const known = languageIn(this.catalog.value, locale) ?? LanguageOption({ zh_name: this.nameOf(locale) })
      return LanguageOption.with(known, { code: locale, locale })
    })
  }

  /** Lists the versions in a language, or no longer. */
  readonly toggle = (locale: string): void => {
    this.expand(locale === this.opened.peek() ? null : locale)
  }

  readonly expand = (locale: string | null): void => {
    this.opened.value = locale
    this.found.value = this.refusal.value = null
    this.versionLoads.drop()
    if (!locale) return
    void this.versionLoads.show(this.translations.candidates(this.chapterId, locale), (versions) => {
      this.found.value = versions
    })
  }

  isShown = ({ candidateId }: ReaderChapterTranslationCandidate): boolean =>
    !this.isSourceShown.value && this.core.chapter.value?.translationCandidateId === candidateId

  /** Reads on in another text; returns whether it could be had. */
  readonly choose = async (wish: EditionWish): Promise<boolean> => {
    if (this.applying.peek()) return false
    this.applying.value = true
    this.refusal.value = null
    try {
      await this.translations.selectEdition({ chapterId: this.chapterId, ...wish })
      return true
    } catch (thrown) {
      this.refusal.value = asFailure(thrown)
      return false
    } finally {
      this.applying.value = false
    }
  }

  private readonly byName = (a: TranslationLocale, b: TranslationLocale): number =>
    this.nameOf(a.locale).localeCompare(this.nameOf(b.locale))
}
