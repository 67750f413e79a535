import { type AgeBand, AgeBandStatus } from '../../api/auth/age-band'
import { type AuthApi, authApi } from '../../api/auth/auth-api'
import {
  type ReaderPrivacySettings,
  type ReaderRecommendationProfileApi,
  readerRecommendationProfileApi,
} from '../../api/recommendations/reader-recommendation-profile-api'
import { resetAccountScopedSessions } from '../../core/account-scope'
import { find, service } from '../../core/registry'
import { type LocalStorageService, localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { backendMessageOr } from '../../net/backend-api-error'
import { insistently, sendAgain } from '../../net/sent'
import { asFailure, ignoreFailure } from '../../platform/failure'
import { AgeBandText } from '../../text/groups/account/age-band-text'
import { VarnelPrivacySettingsPageText } from '../../text/groups/profile/privacy-settings-text'
import { VarnelCoinRechargePageText } from '../../text/groups/wallet/coin-recharge-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { leaveAccountPages } from '../guest/guest-navigation'
import { sentWords } from '../sending/sent-words'
import type { AgeBandQuestion } from './age-band-form'
import { AgeBandSheet, ageBandChoices } from './age-band-sheet'

/**
 * `answered`: the server has the answer and the account goes on. `later`: the reader put the question off, or it was
 * open already, or somebody else is signed in by now. `restricted`: the answer ended the session. `failed`: the reader
 * was told why.
 */
export type AgeBandAskOutcome = 'answered' | 'later' | 'restricted' | 'failed'

const postponement = 7 * 24 * 3600_000

/** Keeps what the account says of the reader's age current, and what follows from it: recommendations and coins. */
export class AgeBandFlow {
  private isAsking = false

  constructor(
    private readonly authApi: AuthApi,
    private readonly profileApi: ReaderRecommendationProfileApi,
    private readonly storage: LocalStorageService,
  ) {}

  async ask({ mode = 'ask', options = ageBandChoices }: Partial<AgeBandQuestion> = {}): Promise<AgeBandAskOutcome> {
    if (this.isAsking) return 'later'
    this.isAsking = true
    const isSameAccount = this.watchAccount()
    try {
      const answer = await AgeBandSheet.show({ mode, options })
      if (!isSameAccount()) return 'later'
      if (!answer) {
        if (mode === 'ask') this.storage.setAgeBandAskAfter(new Date(Date.now() + postponement))
        return 'later'
      }
      const sent = await sendAgain(() => this.authApi.updateAgeBand(answer))
      if (!isSameAccount()) return 'later'
      if (sent.end !== 'done') {
        VarnelToast.show(sentWords(sent, textNow(AgeBandText).saveFailed)!)
        return 'failed'
      }
      if (!sent.answer.accountRestricted) return 'answered'
      await this.signOutRestricted()
      return 'restricted'
    } finally {
      this.isAsking = false
    }
  }

  /** Asks when the server wants to know; nothing when it does not. Only a cold start respects that the reader put it off. */
  async askIfPending(ageBand: AgeBand | null, { coldStart = false } = {}): Promise<AgeBandAskOutcome | null> {
    if (!ageBand?.questionPending) return null
    const askAfter = this.storage.ageBandAskAfter
    return coldStart && askAfter && askAfter.getTime() > Date.now() ? null : this.ask()
  }

  async afterColdStart(): Promise<void> {
    const isSameAccount = this.watchAccount()
    const user = await this.authApi.me().askServer().catch(ignoreFailure)
    if (!user || !isSameAccount()) return
    const { ageBand } = user
    const outcome = await this.askIfPending(ageBand, { coldStart: true })
    if (outcome !== 'restricted') await this.showNoticeIfPending(ageBand)
  }

  /** Tells adults once that recommendations follow their taste. */
  async showNoticeIfPending(ageBand: AgeBand | null): Promise<void> {
    if (ageBand?.status !== AgeBandStatus.adult) return
    const isSameAccount = this.watchAccount()
    const settings = await this.profileApi.privacySettings().catch(ignoreFailure)
    if (!settings || !isSameAccount()) return
    const { personalizationBlockedReason: reason, personalizationNoticeVersion: version } = settings
    const isPending = reason === 'notice_pending' && version !== ''
    if (!isPending || this.storage.personalizationNoticeShown === version) return

    this.storage.setPersonalizationNoticeShown(version)
    const action = await AgeBandSheet.showPersonalizationNotice()
    if (!isSameAccount()) return
    if (action === 'openSettings') void navigator.push('/profile/settings/privacy')
    if (action !== 'acknowledge') return
    const sent = await sendAgain(() => this.profileApi.setPersonalization(settings.personalizationSwitch, version))
    const words = sentWords(sent, textNow(VarnelPrivacySettingsPageText).saveFailed)
    if (words && isSameAccount()) VarnelToast.show(words)
  }

  /** For a reader who turns recommendations on before the notice was acknowledged; the new settings, or null. */
  async enableAfterNotice(): Promise<ReaderPrivacySettings | null> {
    const isSameAccount = this.watchAccount()
    const { personalizationNoticeVersion: version } = await this.profileApi.privacySettings()
    if (version === '' || !isSameAccount()) return null
    const isConfirmed = await AgeBandSheet.confirmPersonalizationNotice()
    if (!isConfirmed || !isSameAccount()) return null
    this.storage.setPersonalizationNoticeShown(version)
    return insistently(() => this.profileApi.setPersonalization(true, version))
  }

  /** Whether the reader has confirmed to be an adult, as buying coins takes. With `prompt` they are asked to. */
  async confirmAdultForCoins({ prompt = true } = {}): Promise<boolean> {
    if (this.isAsking) return false
    const isSameAccount = this.watchAccount()
    const readAgeBand = () =>
      this.authApi
        .me()
        .ask()
        .then(({ ageBand }) => ageBand)
    const tellIfAsked = (thrown: unknown) => {
      const failure = asFailure(thrown)
      if (prompt && isSameAccount()) tell(failure, textNow(AgeBandText).saveFailed)
      return null
    }
    const ageBand = await readAgeBand().catch(tellIfAsked)
    if (!ageBand || !isSameAccount()) return false
    if (isConfirmedAdult(ageBand)) return true
    if (!prompt) return false

    const question = questionFor(ageBand)
    if (!question.options.includes(AgeBandStatus.adult)) {
      VarnelToast.show(textNow(VarnelCoinRechargePageText).adultRequired)
      return false
    }
    if ((await this.ask(question)) !== 'answered' || !isSameAccount()) return false
    const answered = await readAgeBand().catch(ignoreFailure)
    return isSameAccount() && Boolean(answered && isConfirmedAdult(answered))
  }

  private async signOutRestricted(): Promise<void> {
    this.storage.clearAuthToken()
    resetAccountScopedSessions()
    // Whatever the device has kept of it opens nothing any more.
    await this.storage.flushSecrets().catch(ignoreFailure)
    leaveAccountPages()
    await AgeBandSheet.showRestricted()
  }

  /** Remembers who is signed in; the function returned tells whether they still are. */
  private watchAccount(): () => boolean {
    const { sessionIdentity } = this.storage
    return () => this.storage.sessionIdentity === sessionIdentity
  }
}

const tell = (thrown: unknown, text: string) => VarnelToast.show(backendMessageOr(asFailure(thrown), text))

/** Accounts of the first months were taken for adults without having said so. */
const isConfirmedAdult = ({ status, source }: AgeBand) =>
  status === AgeBandStatus.adult && (source === 'self_declared' || source === 'support_corrected')

const questionFor = ({ status, selfChangeAllowedTo }: AgeBand): AgeBandQuestion =>
  status === AgeBandStatus.unknown
    ? { mode: 'ask', options: ageBandChoices }
    : { mode: 'change', options: selfChangeAllowedTo }

export const ageBandFlow = service(
  'AgeBandFlow',
  () => new AgeBandFlow(find(authApi), find(readerRecommendationProfileApi), find(localStorageService)),
)
