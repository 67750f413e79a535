import { find, service } from '../../core/registry'
import { ApiClient, asMap, type CachedValue } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'
import { publicImageUploadBytes } from '../uploads/public-image-upload'
import { type ProfileGender, UserProfile } from './user-profile'
import { UserProfileAvatarUpload } from './user-profile-avatar-upload'

/** Only what is given changes. */
export interface UserProfileUpdate {
  readonly displayName?: string
  readonly bio?: string
  readonly regionCode?: string
  readonly timezone?: string
  readonly birthDate?: Date
  readonly gender?: ProfileGender
}

interface LocaleUpdate {
  readonly interfaceLocale?: string
  readonly contentLocale?: string
}

const path = '/api/v1/auth/profile'
const readProfile = (data: unknown) => UserProfile.fromJson(asMap(data))

export class UserProfileApi extends ApiClient {
  profile(): Promise<UserProfile> {
    return this.request((http) => http.get(path), readProfile)
  }

  /** What the server last said, without asking it. */
  cachedProfile(): CachedValue<UserProfile> | null {
    return this.readCached((http) => http.peek(path), readProfile)
  }

  updateLocales({ interfaceLocale, contentLocale }: LocaleUpdate): Promise<UserProfile> {
    return this.update({ interface_locale: interfaceLocale, content_locale: contentLocale })
  }

  updateProfile({
    displayName,
    bio,
    regionCode,
    timezone,
    birthDate,
    gender,
  }: UserProfileUpdate): Promise<UserProfile> {
    return this.update({
      display_name: displayName,
      bio,
      region_code: regionCode,
      timezone,
      birth_date: birthDate && dayText(birthDate),
      gender: gender || undefined,
    })
  }

  /** Takes a JPEG. */
  async uploadAvatar(picture: Uint8Array): Promise<UserProfileAvatarUpload> {
    const type = 'image/jpeg'
    const options = { data: publicImageUploadBytes(picture, type), headers: { 'Content-Type': type } }
    return this.request(
      (http) => http.put(`${path}/avatar/content`, options),
      (answer) => UserProfileAvatarUpload.fromJson(asMap(answer)),
    )
  }

  private update(changes: Readonly<Record<string, string | undefined>>): Promise<UserProfile> {
    return this.request((http) => http.patch(path, changes), readProfile)
  }
}

export const userProfileApi = service('UserProfileApi', () => new UserProfileApi(find(httpUtil)))

const dayText = (date: Date) =>
  [date.getFullYear(), twoDigits(date.getMonth() + 1), twoDigits(date.getDate())].join('-')
const twoDigits = (value: number) => String(value).padStart(2, '0')
