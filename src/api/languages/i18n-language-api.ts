import { flag, list, type ModelOf, model, trimmed } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'
import { i18nService } from '../../text/i18n-service'
import { VarnelLocaleTag } from '../../text/locale-tag'

/** A language that the platform knows. */
export const LanguageOption = model(
  {
    code: trimmed('code'),
    locale: trimmed('locale'),
    nativeName: trimmed('native_name'),
    zhName: trimmed('zh_name'),
    englishName: trimmed('english_name'),
    shortLabel: trimmed('short_label'),
    /** The interface speaks it. */
    uiSupported: flag('ui_supported'),
    /** Works can be read in it. */
    readingSupported: flag('reading_supported'),
    /** It can be given as one's native language. */
    cultureSupported: flag('culture_supported'),
  },
  { localeTag: ({ code, locale }) => locale || code },
)
export interface LanguageOption extends ModelOf<typeof LanguageOption> {}

export const LanguageCatalog = model({
  version: trimmed('version'),
  options: list('items', LanguageOption, ({ code }) => code !== ''),
})
export interface LanguageCatalog extends ModelOf<typeof LanguageCatalog> {}

/** Whether a code or locale tag names this language, of whatever region. */
export function isLanguage({ code, locale }: LanguageOption, text: string): boolean {
  const wanted = text.trim().toLowerCase()
  if (wanted === '') return false
  if (wanted === code.toLowerCase() || wanted === locale.toLowerCase()) return true
  return locale !== '' && languageKey(locale) === languageKey(wanted)
}

const languageKey = (tag: string) => VarnelLocaleTag.languageNameKey(VarnelLocaleTag.parse(tag))

export const languageIn = ({ options }: LanguageCatalog, text: string): LanguageOption | null =>
  options.find((option) => isLanguage(option, text)) ?? null

/** The name for a reader of the present interface language; a component that shows it follows a switch. */
export function languageName({ nativeName, zhName, englishName, shortLabel, code, localeTag }: LanguageOption): string {
  const names = [nativeName, englishName, shortLabel]
  const reader = VarnelLocaleTag.parse(find(i18nService).localeTag.value)
  if (reader.language === 'zh') {
    const isChinese = VarnelLocaleTag.parse(localeTag).language === 'zh'
    const ownNameFirst = isChinese && VarnelLocaleTag.isTraditionalChinese(reader)
    names.splice(ownNameFirst ? 1 : 0, 0, zhName)
  }
  return names.find((name) => name !== '') ?? code
}

/** A language that the catalogue lacks is shown by its code. */
export function languageNameIn(catalog: LanguageCatalog, code: string): string {
  const option = languageIn(catalog, code)
  return option ? languageName(option) : code.trim()
}

export class I18nLanguageApi extends ApiClient {
  languages = () => this.read('/api/v1/i18n/languages', LanguageCatalog, { authMode: 'none' })
}

export const i18nLanguageApi = service('I18nLanguageApi', () => new I18nLanguageApi(find(httpUtil)))
