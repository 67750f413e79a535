/*
 * Reads and changes the theme that is stored with the account; both calls use one path and parse
 * the answer with the same model, where 'system' is the fallback.
 */
import { looseWord, type ModelOf, model } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'

/**
 * Value and type share the name: ReaderThemeMode.dark is the string 'dark', and the type allows
 * just these three strings.
 */
export const ReaderThemeMode = { light: 'light', dark: 'dark', system: 'system' } as const
export type ReaderThemeMode = (typeof ReaderThemeMode)[keyof typeof ReaderThemeMode]

/** What follows the account to every device. */
export const ReaderPreferences = model({ themeMode: looseWord('theme_mode', ReaderThemeMode, 'system') })
export interface ReaderPreferences extends ModelOf<typeof ReaderPreferences> {}

const path = '/api/v1/reader/preferences'

export class ReaderPreferencesApi extends ApiClient {
  preferences = () => this.read(path, ReaderPreferences)

  /**
   * Resolves to the preferences in the server's answer, not to the mode passed in.
   */
  updateThemeMode = (mode: ReaderThemeMode) =>
    this.write('PUT', path, ReaderPreferences, { data: { theme_mode: mode } })
}

export const readerPreferencesApi = service('ReaderPreferencesApi', () => new ReaderPreferencesApi(find(httpUtil)))
