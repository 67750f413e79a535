import { computed, signal } from '@preact/signals'
import { BookTagSelection } from '../../api/explore/book-tag-selection'
import { type BookTagCounts, exploreApi } from '../../api/explore/explore-api'
import type { LanguageCatalog, LanguageOption } from '../../api/languages/i18n-language-api'
import type { BookTagAxis } from '../../core/book-tags'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { Failure } from '../../platform/failure'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { VarnelSearchPageText } from '../../text/groups/search/search-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { LanguageCatalogPicker } from '../language-picker/language-catalog-picker'
import { labelOfLanguage } from '../language-picker/language-choice'

/** Chosen languages with the names they were chosen by. */
export type ChosenLanguages = ReadonlyMap<string, string>

export interface BookTagFilterOptions {
  readonly tags: BookTagSelection
  /** Tells how many works carry each tag, and how many match all that is chosen. */
  readonly showCounts?: boolean
  /** False where the server can't filter by tags, so that only languages are offered. */
  readonly showTags?: boolean
  readonly languages?: ChosenLanguages
  /** Without it, no languages are offered. */
  readonly loadLanguages?: () => Promise<LanguageCatalog>
}

/** The reader taps several tags in a row; the works are counted once, this much after the last one, in milliseconds. */
const countDelay = 300

/** What a reader chooses in the sheet of filters, before they apply it. */
export class BookTagFilterController extends PageController {
  private readonly api = find(exploreApi)
  private readonly tags
  private readonly chosenLanguages
  private readonly tagCounts = signal<BookTagCounts | null>(null)
  private readonly tagCountLoads = this.latest()
  private readonly resultLoads = this.latest()
  private readonly shownPane
  private timer: ReturnType<typeof setTimeout> | undefined
  /** How many works match the selection; null while nobody knows. */
  readonly resultCount = signal<number | null>(null)
  readonly isLoadingLanguages = signal(false)

  constructor(private readonly options: BookTagFilterOptions) {
    super()
    const { tags, languages = new Map() } = options
    this.tags = signal(tags)
    this.chosenLanguages = signal<ChosenLanguages>(languages)
    const hasContentOnly = tags.formKey === null && tags.contentKeys.length > 0
    this.shownPane = signal<BookTagAxis | 'languages'>(
      !this.showsTags ? 'languages' : hasContentOnly ? 'content' : 'form',
    )
    this.onClose(() => clearTimeout(this.timer))
  }

  protected override onReady(): void {
    if (!this.options.showCounts) return
    void this.tagCountLoads.show(this.api.bookTagCounts(), (counts) => {
      this.tagCounts.value = counts
    })
    this.count(0)
  }

  get showsTags(): boolean {
    return this.options.showTags ?? true
  }

  get offersLanguages(): boolean {
    return this.options.loadLanguages !== undefined
  }

  get selection(): BookTagSelection {
    return this.tags.value
  }

  get languages(): ChosenLanguages {
    return this.chosenLanguages.value
  }

  get selectedCount(): number {
    return BookTagSelection.count(this.tags.value) + this.chosenLanguages.value.size
  }

  readonly axes = computed<readonly BookTagAxis[]>(() =>
    BookTagSelection.allowsDomain(this.tags.value) ? ['form', 'content', 'domain'] : ['form', 'content'],
  )

  /** An axis can go away while it is open. */
  readonly pane = computed<BookTagAxis | 'languages'>(() => {
    const pane = this.shownPane.value
    return pane === 'languages' || this.axes.value.includes(pane) ? pane : 'content'
  })

  get isCountingTags(): boolean {
    return this.tagCounts.value === null && this.tagCountLoads.busy.value
  }

  /** The server counts by tags only, so a language makes its counts wrong. */
  private get canCount(): boolean {
    return this.options.showCounts === true && this.chosenLanguages.value.size === 0
  }

  countOf = (axis: BookTagAxis, key: string): number | null =>
    this.canCount ? (this.tagCounts.value?.get(`${axis}.${key}`) ?? null) : null

  open = (pane: BookTagAxis | 'languages'): void => {
    this.shownPane.value = pane
  }

  toggle = (axis: BookTagAxis, key: string): void => this.choose(BookTagSelection.toggle(this.tags.peek(), axis, key))

  clearAxis = (axis: BookTagAxis): void => {
    const tags = this.tags.peek()
    if (BookTagSelection.keysOf(tags, axis).length > 0) this.choose(BookTagSelection.clear(tags, axis))
  }

  reset = (): void => {
    this.chosenLanguages.value = new Map()
    if (this.showsTags) this.shownPane.value = 'form'
    this.choose(BookTagSelection.none)
  }

  removeLanguage = (code: string): void =>
    this.chooseLanguages(new Map([...this.chosenLanguages.peek()].filter(([other]) => other !== code)))

  pickLanguages = async (): Promise<void> => {
    const { loadLanguages } = this.options
    this.open('languages')
    if (!loadLanguages || this.isLoadingLanguages.peek()) return
    this.isLoadingLanguages.value = true
    try {
      const { options } = await loadLanguages()
      if (!this.isClosed) await this.pickFrom(options.filter(({ readingSupported }) => readingSupported))
    } catch (thrown) {
      if (!(thrown instanceof Failure)) throw thrown
      if (!this.isClosed) VarnelToast.show(textNow(VarnelSearchPageText).loadFailed)
    } finally {
      this.isLoadingLanguages.value = false
    }
  }

  private async pickFrom(options: readonly LanguageOption[]): Promise<void> {
    const before = this.chosenLanguages.peek()
    const picked = await LanguageCatalogPicker.show({
      title: textNow(PersonalLibraryText).fieldSourceLanguage,
      options,
      initialSelection: before.keys(),
      multiple: true,
    })
    if (!picked || this.isClosed) return
    const labelOf = (tag: string) => {
      const option = options.find((it) => it.localeTag === tag)
      return option ? labelOfLanguage(option) : (before.get(tag) ?? tag)
    }
    this.chooseLanguages(new Map([...picked].map((tag) => [tag, labelOf(tag)])))
  }

  private choose(tags: BookTagSelection): void {
    this.tags.value = tags
    this.count(countDelay)
  }

  private chooseLanguages(languages: ChosenLanguages): void {
    this.chosenLanguages.value = languages
    this.count(0)
  }

  private count(delay: number): void {
    clearTimeout(this.timer)
    this.resultLoads.drop()
    this.resultCount.value = null
    const tags = this.tags.peek()
    if (!this.canCount || BookTagSelection.isEmpty(tags)) return
    const ask = () =>
      this.resultLoads.show(this.api.bookTagCount(tags), (count) => {
        this.resultCount.value = count
      })
    this.timer = setTimeout(() => void ask(), delay)
  }
}
