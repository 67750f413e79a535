import { parseIsoDate } from '../iso-date'
import { jsonDoubleOrNull, jsonMap } from '../json'
import { parseStoredJson } from './stored-json'

export interface UpdatePrompt {
  readonly versionCode: number
  readonly at: Date
}

/** What the reader has chosen on this device, and what each account has been asked or shown. */
export abstract class StoredSettings {
  abstract getString(key: string): string | null
  abstract setString(key: string, value: string): void
  abstract remove(key: string): void
  /** The key under which a value belongs to one account: the given one's, else the signed-in one's or the guest's. */
  abstract accountKey(key: string, userId?: string): string

  get uiLocaleTag(): string | null {
    return this.getString('i18n.ui_locale')
  }
  saveUiLocaleTag = (tag: string): void => this.setString('i18n.ui_locale', tag)

  /** The language a guest reads in; accounts keep theirs on the server. */
  get guestContentLocale(): string | null {
    return this.getString('i18n.guest_content_locale')
  }
  saveGuestContentLocale = (tag: string): void => this.setString('i18n.guest_content_locale', tag)

  saveUiThemeMode = (mode: string): void => this.setString('ui.theme_mode', mode)

  /** From 0 to 1. */
  get readerBrightness(): number | null {
    const value = jsonDoubleOrNull({ value: this.getString('reader.brightness') }, 'value')
    return value === null ? null : share(value)
  }
  saveReaderBrightness(value: number): void {
    const brightness = share(value)
    this.setString('reader.brightness', Number.isInteger(brightness) ? brightness.toFixed(1) : String(brightness))
  }

  get lastUpdatePrompt(): UpdatePrompt | null {
    const { version_code: versionCode, at } = jsonMap(parseStoredJson(this.getString('app_update.last_prompt')))
    const date = typeof at === 'string' ? parseIsoDate(at) : null
    return date && Number.isInteger(versionCode) ? { versionCode: versionCode as number, at: date } : null
  }
  saveLastUpdatePrompt({ versionCode, at }: UpdatePrompt): void {
    this.setString('app_update.last_prompt', JSON.stringify({ version_code: versionCode, at: at.toISOString() }))
  }

  get onboardingPending(): boolean {
    return this.getString(this.accountKey('onboarding.pending')) !== null
  }
  setOnboardingPending(pending: boolean): void {
    const key = this.accountKey('onboarding.pending')
    if (pending) this.setString(key, '1')
    else this.remove(key)
  }

  get ageBandAskAfter(): Date | null {
    return parseIsoDate(this.getString(this.accountKey('age_band.ask_after')) ?? '')
  }
  setAgeBandAskAfter = (time: Date): void => this.setString(this.accountKey('age_band.ask_after'), time.toISOString())

  /** The version of the personalization notice that the account saw last. */
  get personalizationNoticeShown(): string | null {
    return this.getString(this.accountKey('personalization.notice_shown'))
  }
  setPersonalizationNoticeShown = (version: string): void =>
    this.setString(this.accountKey('personalization.notice_shown'), version)
}

const share = (value: number) => Math.min(1, Math.max(0, value))
