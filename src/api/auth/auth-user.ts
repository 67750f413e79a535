import { type Json, jsonTrimmed, jsonTrimmedStringList } from '../../core/json'
import { AgeBand } from './age-band'

/** The signed-in account. */
export interface AuthUser {
  readonly userId: string
  readonly accountName: string
  readonly email: string
  readonly displayName: string
  readonly locale: string
  readonly defaultLocale: string
  readonly accountScope: string
  readonly nativeLocale: string
  readonly nativeLocaleConfirmed: boolean
  readonly personalAuthorCollectionId: string
  readonly roles: readonly string[]
  /** None when the server does not say. */
  readonly hasPassword: boolean | null
  readonly ageBand: AgeBand | null
}

export const AuthUser = {
  fromJson: (json: Json): AuthUser => ({
    userId: jsonTrimmed(json, 'user_id'),
    accountName: jsonTrimmed(json, 'account_name'),
    email: jsonTrimmed(json, 'email'),
    displayName: jsonTrimmed(json, 'display_name'),
    locale: jsonTrimmed(json, 'locale'),
    defaultLocale: jsonTrimmed(json, 'default_locale'),
    accountScope: jsonTrimmed(json, 'account_scope'),
    nativeLocale: jsonTrimmed(json, 'native_locale'),
    nativeLocaleConfirmed: json.native_locale_confirmed === true,
    personalAuthorCollectionId: jsonTrimmed(json, 'personal_author_collection_id'),
    roles: jsonTrimmedStringList(json, 'roles'),
    hasPassword: typeof json.has_password === 'boolean' ? json.has_password : null,
    ageBand: AgeBand.tryParse(json.age_band),
  }),

  /** By which the account proves itself when its password changes. */
  passwordIdentifier: ({ email, accountName }: AuthUser): string => email || accountName,
}
