import { computed, signal } from '@preact/signals'
import { type LanguageOption, languageName } from '../../api/languages/i18n-language-api'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { i18nService } from '../../text/i18n-service'
import { VarnelLocaleTag } from '../../text/locale-tag'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'

export interface LanguageSection {
  readonly letter: string
  readonly options: readonly LanguageOption[]
}

/** The name under which a language is listed, for a reader of the present interface language. */
export function labelOfLanguage(option: LanguageOption): string {
  const { language } = VarnelLocaleTag.parse(find(i18nService).localeTag.value)
  if (language === 'zh' && option.zhName) return languageName(option)
  if (language === 'en' && option.englishName) return option.englishName
  const known = VarnelSupportedLanguage.fromLocale(option.localeTag)
  return known ? VarnelSupportedLanguage.label(known) : languageName(option)
}

const byTag = (first: LanguageOption, second: LanguageOption) => {
  const [one, other] = [first, second].map((option) => option.localeTag.toLowerCase()) as [string, string]
  return one < other ? -1 : Number(one > other)
}

/** What a reader has looked for and chosen in the catalogue of languages, each told by its tag. */
export class LanguageChoice extends PageController {
  readonly searchText = signal('')
  /** The letters take the place of the list. */
  readonly isIndexOpen = signal(false)
  private readonly tags

  constructor(
    readonly options: readonly LanguageOption[],
    initialSelection: Iterable<string>,
  ) {
    super()
    this.tags = signal<ReadonlySet<string>>(new Set(initialSelection))
    this.watch(
      () => this.searchText.value,
      () => {
        this.isIndexOpen.value = false
      },
    )
  }

  /** In the order in which they were chosen. */
  get selected(): ReadonlySet<string> {
    return this.tags.value
  }

  /** By the first letter of the tag, so that they stand alike in every interface language. */
  readonly sections = computed<readonly LanguageSection[]>(() => {
    const query = this.searchText.value.trim().toLowerCase()
    const sections = new Map<string, LanguageOption[]>()
    for (const option of [...this.options].sort(byTag)) {
      const tag = option.localeTag
      const names = [option.nativeName, option.zhName, option.englishName, labelOfLanguage(option), tag]
      if (tag === '' || !names.some((name) => name.toLowerCase().includes(query))) continue
      const letter = tag.charAt(0).toUpperCase()
      sections.set(letter, [...(sections.get(letter) ?? []), option])
    }
    return [...sections].map(([letter, options]) => ({ letter, options }))
  })

  toggle(tag: string): void {
    const tags = new Set(this.tags.peek())
    if (!tags.delete(tag)) tags.add(tag)
    this.tags.value = tags
  }

  clear(): void {
    this.tags.value = new Set()
  }

  /** Back leaves the letters first. */
  override handleBack(): boolean {
    const wasOpen = this.isIndexOpen.peek()
    this.isIndexOpen.value = false
    return wasOpen
  }
}
