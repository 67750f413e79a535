/*
 * Reads and changes the account's profile. Both update methods translate their fields to the
 * server's names and pass them to the private update, where undefined stands for a field that is
 * not to change. The avatar goes its own way, as prepared image bytes.
 */
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'
import { publicImageUploadBytes } from '../uploads/public-image-upload'
import { type ProfileGender, UserProfile, UserProfileAvatarUpload } from './user-profile'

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

export class UserProfileApi extends ApiClient {
  profile = () => this.read(path, UserProfile)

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
    // An empty bio is sent and empties it, but an empty gender becomes undefined and so changes
    // nothing.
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
    // The bytes are prepared before write is called, so a picture that is refused there causes no
    // request.
    const call = { data: publicImageUploadBytes(picture, type), headers: { 'Content-Type': type } }
    return this.write('PUT', `${path}/avatar/content`, UserProfileAvatarUpload, call)
  }

  private update = (data: Readonly<Record<string, string | undefined>>) =>
    this.write('PATCH', path, UserProfile, { data })
}

export const userProfileApi = service('UserProfileApi', () => new UserProfileApi(find(httpUtil)))

/**
 * Uses the local day, month and year, as toISOString could shift midnight to the day before.
 * Months count from 0, hence the + 1: new Date(1990, 1, 1) gives '1990-02-01'.
 */
const dayText = (date: Date) =>
  [date.getFullYear(), twoDigits(date.getMonth() + 1), twoDigits(date.getDate())].join('-')
const twoDigits = (value: number) => String(value).padStart(2, '0')
