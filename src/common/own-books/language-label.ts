import { VarnelSupportedLanguage } from '../../ui/language/supported-language'

/** The name of a book's language; its code where we have none. */
export function languageLabel(locale: string | null): string {
  const language = VarnelSupportedLanguage.fromLocale(locale)
  return language ? VarnelSupportedLanguage.label(language) : (locale ?? '')
}
