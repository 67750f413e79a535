import { type Json, jsonTrimmed } from '../../core/json'
import { find } from '../../core/registry'
import { i18nService } from '../../text/i18n-service'
import { VarnelLocaleTag } from '../../text/locale-tag'

/** A language that the platform knows. */
export interface LanguageOption {
  readonly code: string
  readonly locale: string
  readonly nativeName: string
  readonly zhName: string
  readonly englishName: string
  readonly shortLabel: string
  /** The interface speaks it. */
  readonly uiSupported: boolean
  /** Works can be read in it. */
  readonly readingSupported: boolean
  /** It can be given as one's native language. */
  readonly cultureSupported: boolean
}

export const LanguageOption = {
  fromJson: (json: Json): LanguageOption => ({
    code: jsonTrimmed(json, 'code'),
    locale: jsonTrimmed(json, 'locale'),
    nativeName: jsonTrimmed(json, 'native_name'),
    zhName: jsonTrimmed(json, 'zh_name'),
    englishName: jsonTrimmed(json, 'english_name'),
    shortLabel: jsonTrimmed(json, 'short_label'),
    uiSupported: json.ui_supported === true,
    readingSupported: json.reading_supported === true,
    cultureSupported: json.culture_supported === true,
  }),

  localeTag: ({ code, locale }: LanguageOption): string => locale || code,

  /** Whether a code or locale tag names this language, of whatever region. */
  matches({ code, locale }: LanguageOption, text: string): boolean {
    const wanted = text.trim().toLowerCase()
    if (wanted === '') return false
    if (wanted === code.toLowerCase() || wanted === locale.toLowerCase()) return true
    return locale !== '' && languageKey(locale) === languageKey(wanted)
  },

  /** The name for a reader of the present interface language; a component that shows it follows a switch. */
  displayName(option: LanguageOption): string {
    const { nativeName, zhName, englishName, shortLabel, code } = option
    const names = [nativeName, englishName, shortLabel]
    const reader = VarnelLocaleTag.parse(find(i18nService).localeTag.value)
    if (reader.language === 'zh') {
      const isChinese = VarnelLocaleTag.parse(LanguageOption.localeTag(option)).language === 'zh'
      const ownNameFirst = isChinese && VarnelLocaleTag.isTraditionalChinese(reader)
      names.splice(ownNameFirst ? 1 : 0, 0, zhName)
    }
    return names.find((name) => name !== '') ?? code
  },
}

const languageKey = (tag: string) => VarnelLocaleTag.languageNameKey(VarnelLocaleTag.parse(tag))
