import { signal } from '@preact/signals'
import { onboardingInterestsApi } from '../../api/recommendations/onboarding-interests-api'
import type { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { asFailure } from '../../platform/failure'
import { loadTextAsset } from '../../platform/text-asset'
import { VarnelOnboardingPageText } from '../../text/groups/account/onboarding-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { OnboardingFilmText } from './film-text'
import { glitchTime } from './glitch'
import { InterestChoice } from './interest-choice'
import { loadLanguages, saveLanguage } from './language-choice'
import { OnboardingPhone } from './onboarding-phone'

/** The chosen language goes dark with the phone; then come the interests. */
type OnboardingPhase = 'loading' | 'language' | 'leaving' | 'interests'

/** How long a reader waits for the server at each step before they are let on, in milliseconds. */
const patience = 10_000

const pause = (milliseconds: number) => new Promise<null>((resolve) => setTimeout(resolve, milliseconds, null))
const atMost = <T>(work: Promise<T>) => Promise.race([work, pause(patience)])

/** The first minutes of a new account: a language, what the reader likes, and on to the main page. */
export class OnboardingController extends PageController {
  private readonly storage = find(localStorageService)
  private languages: ReturnType<typeof loadLanguages> = Promise.resolve(null)
  private hasLeft = false
  readonly phase = signal<OnboardingPhase>('loading')
  readonly phone = signal<OnboardingPhone | null>(null)
  readonly interests = signal<InterestChoice | null>(null)

  constructor(private readonly redirect: AuthLoginRedirect | null) {
    super()
  }

  /** The way leads forward only. */
  override handleBack = (): boolean => true

  protected override onReady(): void {
    void this.start()
  }

  private async start(): Promise<void> {
    this.languages = loadLanguages()
    try {
      const text = OnboardingFilmText.parse(await loadTextAsset('assets/onboarding/onboarding_phone.json'))
      if (this.isClosed) return
      this.showPhone(new OnboardingPhone(text, Intl.DateTimeFormat().resolvedOptions().locale))
    } catch (thrown) {
      // The mark of the account stays: the next start tries again.
      developerLog('OnboardingController', 'The languages to choose from could not be read', asFailure(thrown))
      this.leave()
    }
  }

  private showPhone(phone: OnboardingPhone): void {
    phone.wheel.jumpTo(phone.systemIndex)
    phone.turnOn({ atOnce: true })
    this.phone.value = phone
    this.phase.value = 'language'
  }

  confirmLanguage = async (): Promise<void> => {
    const phone = this.phone.peek()
    if (!phone || this.phase.peek() !== 'language') return
    this.phase.value = 'leaving'
    phone.isConfirmed.value = true
    const offer = saveLanguage(this.languages, phone.chosen.code).then(loadInterests)
    await pause(300)
    phone.isOn.value = false
    await pause(glitchTime * 1000)
    const interests = await atMost(offer)
    if (this.isClosed) return
    if (!interests) VarnelToast.show(textNow(VarnelOnboardingPageText).interestsFailed)
    if (!interests || interests.groups.length === 0) return this.enterHome()
    this.interests.value = new InterestChoice(interests)
    this.phase.value = 'interests'
  }

  /** The reader goes on whatever becomes of their choice. */
  submitInterests = async (): Promise<void> => {
    const interests = this.interests.peek()
    if (!interests || interests.isSubmitting.peek()) return
    const isSaved = await atMost(interests.submit())
    if (!isSaved) VarnelToast.show(textNow(VarnelOnboardingPageText).interestsFailed)
    if (!this.isClosed) this.enterHome()
  }

  private enterHome(): void {
    this.storage.setOnboardingPending(false)
    this.leave()
  }

  private leave(): void {
    if (this.hasLeft || this.isClosed) return
    this.hasLeft = true
    void navigator.replaceAll('/')
    this.redirect?.options.onSignedIn?.()
    if (this.redirect?.destination) void navigator.go(this.redirect.destination)
  }
}

async function loadInterests() {
  try {
    return await find(onboardingInterestsApi).interests().ask()
  } catch (thrown) {
    developerLog('OnboardingController', '读取兴趣清单失败，跳过兴趣页', asFailure(thrown))
    return null
  }
}
