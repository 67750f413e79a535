/*
 * Holds whether recommendations are personalised, together with the age band this depends on. Both
 * are loaded in one go, and changes pass through an AccountSetting that shows the expected result
 * and keeps the error. Two refusals get special treatment: one that demands an adult leads to a
 * reload, which brings the reason to show, and one that demands a notice leads into the age band
 * flow. Changing the age ends in a reload too, since the blocking reason may have changed with it.
 */
import { signal } from '@preact/signals'
import type { AgeBand } from '../../../api/auth/age-band'
import { authApi } from '../../../api/auth/auth-api'
import {
  type ReaderPrivacySettings,
  readerRecommendationProfileApi,
} from '../../../api/recommendations/reader-recommendation-profile-api'
import { ageBandFlow } from '../../../common/age-band/age-band-flow'
import { developerLog } from '../../../core/developer-log'
import type { Latest } from '../../../core/latest'
import { find } from '../../../core/registry'
import { BackendApiError } from '../../../net/backend-api-error'
import { sendOnce } from '../../../net/sent'
import { VarnelPrivacySettingsPageText } from '../../../text/groups/profile/privacy-settings-text'
import { textNow } from '../../../text/use-text'
import { AccountSetting } from '../account-setting'

interface Change {
  readonly isWanted: boolean
  /** Set when the reader acknowledges the notice with it. */
  readonly noticeVersion?: string
}

/** Whether recommendations follow the reader's taste, and the age that this takes. */
export class PersonalizationChoice {
  private readonly api = find(readerRecommendationProfileApi)
  private readonly authApi = find(authApi)
  private readonly ages = find(ageBandFlow)
  /**
   * Null until a load has succeeded; changeAge does nothing before that.
   */
  readonly ageBand = signal<AgeBand | null>(null)
  readonly setting = new AccountSetting('PrivacySettingsController', {
    save: ({ isWanted, noticeVersion }: Change) => this.api.setPersonalization(isWanted, noticeVersion),
    read: this.api.privacySettings,
    failed: () => textNow(VarnelPrivacySettingsPageText).saveFailed,
  })

  constructor(private readonly loads: Latest) {}

  get failure() {
    return this.loads.failure
  }

  load = async () => {
    // Settings and account come as a pair: if one request fails, neither the switch nor the age
    // band is updated.
    const ask = () => Promise.all([this.api.privacySettings(), this.authApi.me().ask()])
    await this.loads.run(ask, ([settings, { ageBand }]) => {
      this.setting.show(settings)
      this.ageBand.value = ageBand
    })
    const failure = this.loads.failure.peek()
    if (failure) developerLog('PrivacySettingsController', '个性化推荐隐私开关读取失败', failure)
  }

  choose = async (isWanted: boolean) => {
    const settings = this.setting.value.peek()
    // While a reason blocks personalisation nothing is sent, not even for switching it off.
    if (!settings || settings.personalizationBlockedReason) return
    // Both flags are set alike in the expected settings; the spread keeps the rest, such as the
    // notice version.
    const sent = await this.change(
      { isWanted },
      { ...settings, personalizationEnabled: isWanted, personalizationSwitch: isWanted },
    )
    // Only switching on can call for the notice. A refusal with that code is a question to the
    // reader rather than an error; other failures keep the error already set.
    if (isWanted && sent?.end === 'refused' && asksForNotice(sent.failure)) await this.enableAfterNotice()
  }

  /**
   * No expected settings are passed, so the outcome is left to the server's answer. The version
   * sent is that of the notice in the loaded settings.
   */
  acknowledgeNotice = () =>
    this.change({
      isWanted: true,
      noticeVersion: this.setting.value.peek()?.personalizationNoticeVersion,
    })

  changeAge = async () => {
    const ageBand = this.ageBand.peek()
    if (!ageBand) return
    const isUnknown = ageBand.status === 'unknown'
    // A reader of unknown age gets the plain question. Where an age is known, it is asked as a
    // change, limited to the bands this account may switch to itself.
    const question = isUnknown ? {} : { mode: 'change' as const, options: ageBand.selfChangeAllowedTo }
    // Closing the question without an answer changes nothing, so there is no reload then.
    if ((await this.ages.ask(question)) === 'answered') await this.load()
  }

  private async change(change: Change, expected?: ReaderPrivacySettings) {
    const sent = await this.setting.change(change, expected)
    if (sent?.end === 'refused' && hasCode(sent.failure, 'personalization_requires_adult')) {
      // What is in the way stands beside the switch then.
      this.setting.sending.error.value = null
      await this.load()
    }
    return sent
  }

  /** There is a notice that the reader has not seen yet. */
  private async enableAfterNotice(): Promise<void> {
    const { error } = this.setting.sending
    // The refusal has already left an error on the setting. It goes before the notice opens, or
    // the reader would see a failure beside a question.
    error.value = null
    const sent = await sendOnce(() => this.ages.enableAfterNotice())
    // An end without an answer means the reader declined: no error appears and the setting stays
    // as it was. Settings that do come back are shown directly.
    if (sent.end !== 'done') error.value = () => textNow(VarnelPrivacySettingsPageText).saveFailed
    else if (sent.answer) this.setting.show(sent.answer)
  }
}

/**
 * The failure can be anything that was thrown, so its class is checked before its code is read.
 */
const hasCode = (failure: unknown, code: string): boolean => failure instanceof BackendApiError && failure.code === code

const asksForNotice = (failure: unknown): boolean => hasCode(failure, 'personalization_notice_required')
