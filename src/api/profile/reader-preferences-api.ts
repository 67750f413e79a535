import { type Json, jsonLooseWord } from '../../core/json'
import { find, service } from '../../core/registry'
import { ApiClient, asMap } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'

export const ReaderThemeMode = { light: 'light', dark: 'dark', system: 'system' } as const
export type ReaderThemeMode = (typeof ReaderThemeMode)[keyof typeof ReaderThemeMode]

/** What follows the account to every device. */
export interface ReaderPreferences {
  readonly themeMode: ReaderThemeMode
}

export const ReaderPreferences = {
  fromJson: (json: Json): ReaderPreferences => ({
    themeMode: jsonLooseWord(json, 'theme_mode', ReaderThemeMode, ReaderThemeMode.system),
  }),
}

const path = '/api/v1/reader/preferences'
const readPreferences = (data: unknown) => ReaderPreferences.fromJson(asMap(data))

export class ReaderPreferencesApi extends ApiClient {
  preferences(): Promise<ReaderPreferences> {
    return this.request((http) => http.get(path), readPreferences)
  }

  updateThemeMode(mode: ReaderThemeMode): Promise<ReaderPreferences> {
    return this.request((http) => http.put(path, { data: { theme_mode: mode } }), readPreferences)
  }
}

export const readerPreferencesApi = service('ReaderPreferencesApi', () => new ReaderPreferencesApi(find(httpUtil)))
