/*
 * Reads a list of languages from JSON and looks them up by code or locale tag. Entries with a
 * blank code are dropped on reading, so an option from there still has its code to show when all
 * its names are empty.
 */
import { type Json, jsonList, jsonTrimmed } from '../../core/json'
import { LanguageOption } from './language-option'

export interface LanguageCatalog {
  readonly version: string
  readonly options: readonly LanguageOption[]
}

export const LanguageCatalog = {
  empty: { version: '', options: [] } as LanguageCatalog,

  fromJson: (json: Json): LanguageCatalog => ({
    version: jsonTrimmed(json, 'version'),
    options: jsonList(json, 'items', LanguageOption.fromJson).filter(({ code }) => code !== ''),
  }),

  // The first match in list order wins; a blank code matches nothing and gives null.
  optionFor: ({ options }: LanguageCatalog, code: string): LanguageOption | null =>
    options.find((option) => LanguageOption.matches(option, code)) ?? null,

  /** A language that the catalogue lacks is shown by its code. */
  displayNameOf(catalog: LanguageCatalog, code: string): string {
    const option = LanguageCatalog.optionFor(catalog, code)
    return option ? LanguageOption.displayName(option) : code.trim()
  },
}
