/*
 * Keeps the state behind the language page: the catalogue of languages, the account's profile, and
 * signals for loading, saving and the last error. Loading fetches catalogue and profile together,
 * and a change of account starts it anew. A choice takes one of two ways, through the profile API
 * for an account or onto the device for a guest; both report back as a Sent, so that select deals
 * with the outcome in one place. An interface language ends in the i18n service switching its
 * texts, a reading language in a raised revision that makes codeOf compute again.
 */
import { signal } from '@preact/signals'
import {
  i18nLanguageApi,
  isLanguage,
  LanguageCatalog,
  type LanguageOption,
  languageIn,
} from '../../api/languages/i18n-language-api'
import type { UserProfile } from '../../api/profile/user-profile'
import { userProfileApi } from '../../api/profile/user-profile-api'
import { Behavior } from '../../core/behavior'
import { developerLog } from '../../core/developer-log'
import { isGuest, sameAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { PageController } from '../../navigation/page-controller'
import { type Sent, sendAgain } from '../../net/sent'
import { asFailure, ignoreFailure } from '../../platform/failure'
import { VarnelSendingText } from '../../text/groups/app/sending-text'
import { VarnelLanguageSettingsPageText } from '../../text/groups/profile/language-settings-text'
import { i18nService } from '../../text/i18n-service'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'

/** The language works are read in, and that of the interface. */
export type LanguageSettingField = 'content' | 'ui'

/**
 * Names the profile property behind each field. The same name is used in the shown profile, in the
 * update that is sent and in the answer, so choosing "ja" for content sends { contentLocale: "ja"
 * }.
 */
const profileField = { content: 'contentLocale', ui: 'interfaceLocale' } as const
const logName = 'LanguageSettingsController'
/**
 * One value serves all successes that carry no answer, as select looks only at how the sending
 * ended.
 */
const done: Sent<unknown> = { end: 'done', answer: null }

/** Sets the reader's two languages: on the device for a guest, else in the account. */
export class LanguageSettingsController extends PageController {
  readonly isLoading = signal(true)
  readonly isSaving = signal(false)
  /** Why the last choice doesn't stand. */
  readonly error = signal<VarnelInlineError | null>(null)
  private readonly catalog = signal(LanguageCatalog({}))
  private readonly profile = signal<UserProfile | null>(null)
  private readonly loads = this.latest()
  private readonly i18n = find(i18nService)
  private readonly languageApi = find(i18nLanguageApi)
  private readonly profileApi = find(userProfileApi)
  private readonly storage = find(localStorageService)

  constructor() {
    super()
    // Guests may be here too, so that the page stays when somebody signs in or out in another tab.
    this.loads.onAccountChange(() => {
      // Dropped before the new load begins, so that the former account's choice is neither shown
      // nor saved under the next one.
      this.profile.value = null
      void this.loadPage()
    })
  }

  protected override onReady(): void {
    void this.loadPage()
  }

  /** Whether there is anything to show: the catalogue, and the account's choice. */
  get hasLoaded(): boolean {
    // A guest has no profile to wait for. For an account, a missing profile counts as not loaded
    // even when no failure is known.
    return this.loads.failure.value === null && (isGuest() || this.profile.value !== null)
  }

  /** What is chosen now, as a code or a locale tag; empty when nothing is. */
  codeOf = (field: LanguageSettingField): string => {
    if (!isGuest()) {
      const profile = this.profile.value
      if (!profile) return ''
      // The interface locale passes through spokenFor, while the reading locale is given just as
      // the profile holds it.
      return field === 'ui' ? this.i18n.spokenFor(profile.interfaceLocale) : profile.contentLocale
    }
    // The storage is no signal: this one rises with every choice.
    this.i18n.contentLocaleRevision.value
    const ownChoice = field === 'content' ? this.storage.guestContentLocale : null
    // A guest who has chosen no reading language gets the interface's locale for both fields.
    return ownChoice ?? this.i18n.localeTag.value
  }

  optionsOf(field: LanguageSettingField): readonly LanguageOption[] {
    // An interface language needs both the catalogue's consent and texts that the i18n service
    // has; a reading language needs only the former.
    return this.catalog.value.options.filter((option) =>
      field === 'content' ? option.readingSupported : option.uiSupported && this.i18n.hasUiCatalog(option.localeTag),
    )
  }

  currentOption = (field: LanguageSettingField): LanguageOption | null =>
    languageIn(this.catalog.value, this.codeOf(field))

  loadPage = async () => {
    this.isLoading.value = true
    // For a guest, null takes the profile's place in the pair, so one handler serves both cases.
    // If either request fails, neither result is stored.
    const ask = () =>
      Promise.all([isGuest() ? null : this.profileApi.profile().ask(), this.languageApi.languages().ask()])
    await this.loads.run(ask, ([profile, catalog]) => {
      this.profile.value = profile
      this.catalog.value = catalog
      // Not awaited: the page can be used even when the texts of the account's language don't
      // arrive.
      if (profile) this.i18n.useAccountLocale(profile.interfaceLocale).catch(ignoreFailure)
    })
    const failure = this.loads.failure.peek()
    if (failure) developerLog(logName, isGuest() ? '语言目录接口失败' : '语言设置接口失败', failure)
    this.isLoading.value = false
  }

  select = async (field: LanguageSettingField, code: string) => {
    const current = this.currentOption(field)
    // A second choice during a save is dropped, and so is choosing what already stands.
    if (this.isSaving.peek() || (current && isLanguage(current, code))) return
    const profile = this.profile.peek()
    // An account whose profile hasn't loaded must stop here, because below a missing profile means
    // a guest and the choice would go onto the device.
    if (!profile && !isGuest()) return
    // Taken before anything is sent, so that the check afterwards compares with the account that
    // made the choice.
    const isSameAccount = sameAccount()
    this.isSaving.value = true
    this.error.value = null
    const sent = await (profile ? this.save(profile, field, code) : this.keepOnDevice(field, code))
    this.isSaving.value = false
    if (sent.end === 'done') return
    developerLog(logName, `语言回写失败：${field}`, sent.failure)
    if (!isSameAccount()) return
    // Puts back the profile from before the choice, which save has already replaced with the new
    // one. For a guest this is null before and after.
    this.profile.value = profile
    // Kept as a function, so the words are looked up when they are shown. An unknown end gets its
    // own text, as the change may have arrived after all.
    this.error.value = () =>
      sent.end === 'unknown' ? textNow(VarnelSendingText).unsure : textNow(VarnelLanguageSettingsPageText).saveFailed
  }

  private async keepOnDevice(field: LanguageSettingField, code: string): Promise<Sent<unknown>> {
    const option = languageIn(this.catalog.peek(), code)
    // A code that the catalogue doesn't know is used as the tag itself.
    const tag = option ? option.localeTag : code
    if (field === 'ui') return this.speak(tag)
    this.storage.saveGuestContentLocale(tag)
    this.i18n.contentLocaleRevision.value++
    return done
  }

  private async save(profile: UserProfile, field: LanguageSettingField, code: string): Promise<Sent<unknown>> {
    const name = profileField[field]
    const isSameAccount = sameAccount()
    // Shows the choice before the server has answered; select takes it back if the sending fails.
    this.profile.value = { ...profile, [name]: code }
    const sent = await sendAgain(() => this.profileApi.updateLocales({ [name]: code }))
    // After a change of account the answer belongs to somebody else's profile, so it is returned
    // without being shown or spoken.
    if (sent.end !== 'done' || !isSameAccount()) return sent
    this.profile.value = sent.answer
    // The server's locale wins over the one asked for; the code serves only when the answer leaves
    // it empty.
    const locale = sent.answer[name] || code
    if (field === 'ui') return this.speak(locale)
    // The parameter still holds the profile from before the choice, so its reading locale is the
    // one being left.
    this.tellContentLocale(profile.contentLocale, locale)
    return done
  }

  /** The texts of another language can't always be had. */
  private speak = (tag: string): Promise<Sent<unknown>> =>
    this.i18n.useLocale(tag).then(
      () => done,
      (thrown) => ({ end: 'refused', failure: asFailure(thrown) }),
    )

  private tellContentLocale(from: string, to: string): void {
    this.i18n.contentLocaleRevision.value++
    Behavior.track('reading_locale_switch', { properties: { to_locale: to, from_locale: from, scope: 'global' } })
  }
}
