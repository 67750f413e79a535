import { find } from '../../core/registry'
import { VarnelLanguageText } from '../../text/groups/components/language-text'
import { i18nService } from '../../text/i18n-service'
import { VarnelLocaleTag } from '../../text/locale-tag'

/** Each language has a pale and a deep colour; by night the two change places (see `VarnelLanguageChip`). */
const languages = {
  zhHans: { shortCode: 'CN', tint: '#efd9ce', ink: '#7a3a24' },
  zhHant: { shortCode: 'TW', tint: '#f2d6d2', ink: '#973029' },
  en: { shortCode: 'EN', tint: '#e2e6dc', ink: '#3e4a32' },
  ja: { shortCode: 'JP', tint: '#f6e9d0', ink: '#7a5320' },
  ko: { shortCode: 'KR', tint: '#e4e8f1', ink: '#3b4a6b' },
  vi: { shortCode: 'VN', tint: '#f4dde1', ink: '#7a3548' },
  hi: { shortCode: 'HI', tint: '#fbe2c8', ink: '#965613' },
  th: { shortCode: 'TH', tint: '#efdfec', ink: '#6e3a6b' },
  id: { shortCode: 'ID', tint: '#f7dad5', ink: '#8e392e' },
  ms: { shortCode: 'MS', tint: '#e6ecdb', ink: '#4a6a2e' },
  fil: { shortCode: 'PH', tint: '#f4eac9', ink: '#856310' },
  my: { shortCode: 'MM', tint: '#fce7cc', ink: '#a0540f' },
  km: { shortCode: 'KH', tint: '#e5eaf3', ink: '#2f4e80' },
  lo: { shortCode: 'LO', tint: '#d7e6e3', ink: '#2c5c58' },
  ru: { shortCode: 'RU', tint: '#ecdee1', ink: '#6e2c39' },
  es: { shortCode: 'ES', tint: '#f8e0c6', ink: '#9c4e15' },
  pt: { shortCode: 'PT', tint: '#dbe8dc', ink: '#2e5f46' },
  fr: { shortCode: 'FR', tint: '#e1e4f2', ink: '#3a3f82' },
  de: { shortCode: 'DE', tint: '#e9e5dd', ink: '#4b453c' },
  ar: { shortCode: 'AR', tint: '#e7e2d2', ink: '#5e5326' },
  fa: { shortCode: 'FA', tint: '#d3e9eb', ink: '#1f5e68' },
  tr: { shortCode: 'TR', tint: '#e6e0f1', ink: '#553c88' },
} as const

/** A language that the app shows by name and colour. */
export type VarnelSupportedLanguage = keyof typeof languages

export const VarnelSupportedLanguage = {
  all: Object.keys(languages) as readonly VarnelSupportedLanguage[],

  /** By which authors' works say in what language they are written. */
  code: (language: VarnelSupportedLanguage): string => languages[language].shortCode,

  /**
   * Whatever the region: "pt-BR" is `pt`, "zh-HK" is `zhHant`. Also reads the codes above: "JP" is `ja`. Null for languages
   * that we have no name for.
   */
  fromLocale(tag: string | null | undefined): VarnelSupportedLanguage | null {
    if (!tag?.trim()) return null
    const coded = VarnelSupportedLanguage.all.find((language) => languages[language].shortCode === tag)
    if (coded) return coded
    const key = VarnelLocaleTag.languageNameKey(VarnelLocaleTag.parse(tag))
    return Object.hasOwn(languages, key) ? (key as VarnelSupportedLanguage) : null
  },

  /** In the language of the interface. */
  label: (language: VarnelSupportedLanguage): string =>
    new VarnelLanguageText(find(i18nService).catalog.value).name(language, languages[language].shortCode),

  colors: (language: VarnelSupportedLanguage): { readonly tint: string; readonly ink: string } => languages[language],

  /** What texts about the platform's rules are asked for by. */
  policyLocale(language: VarnelSupportedLanguage): string {
    if (language === 'zhHans') return 'zh-CN'
    return language === 'zhHant' ? 'zh-TW' : language
  },
}
