import { signal } from '@preact/signals'
import { onboardingInterestsApi } from '../../api/recommendations/onboarding-interests-api'
import type { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { SceneHandover } from '../../common/scene/scene-handover'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { asFailure } from '../../platform/failure'
import { dropPlayer } from '../../platform/scene-player'
import { loadTextAsset } from '../../platform/text-asset'
import { VarnelOnboardingPageText } from '../../text/groups/account/onboarding-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { OnboardingFilmText } from './film-text'
import { glitchTime } from './glitch'
import { InterestChoice } from './interest-choice'
import { loadLanguages, saveLanguage } from './language-choice'
import { OnboardingFilm } from './onboarding-film'
import { OnboardingPhone } from './onboarding-phone'

/** After a film, where there is one, comes the language. With it the phone goes dark; then come the interests. */
type OnboardingPhase = 'loading' | 'film' | 'language' | 'leaving' | 'interests'

/** How long a reader waits for the server at each step before they are let on, in milliseconds. */
const patience = 10_000

/** Until the film or the desk has covered the evening, in milliseconds. */
const appearingTime = 600

/** Without what the device adds of calendars and figures. */
function deviceLanguage(): string {
  const { language, script, region } = new Intl.Locale(Intl.DateTimeFormat().resolvedOptions().locale)
  return [language, script, region].filter(Boolean).join('-')
}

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
  /** Without one the phone lies on a still picture of the desk. */
  readonly film = signal<OnboardingFilm | null>(null)
  /** What played behind the sign-in panel plays on until there is something else to see. */
  readonly evening = signal(SceneHandover.take())

  constructor(private readonly redirect: AuthLoginRedirect | null) {
    super()
    this.onClose(this.endEvening)
  }

  /** The way leads forward only. */
  override handleBack = (): boolean => true

  protected override onReady(): void {
    void this.start()
  }

  private async start(): Promise<void> {
    this.languages = loadLanguages()
    const filming = OnboardingFilm.start()
    try {
      const text = OnboardingFilmText.parse(await loadTextAsset('assets/onboarding/onboarding_phone.json'))
      const phone = new OnboardingPhone(text, deviceLanguage())
      const film = await filming
      this.onClose(() => film?.drop())
      if (this.isClosed) return
      this.phone.value = phone
      setTimeout(this.endEvening, appearingTime)
      if (film) await this.play(film, phone)
      else {
        phone.wheel.jumpTo(phone.systemIndex)
        phone.turnOn({ atOnce: true })
      }
      this.phase.value = 'language'
    } catch (thrown) {
      // The mark of the account stays: the next start tries again.
      developerLog('OnboardingController', 'The languages to choose from could not be read', asFailure(thrown))
      void filming.then((film) => film?.drop())
      this.leave()
    }
  }

  /** Sinks to the desk, wakes the phone there and turns its wheel to the language of the device. */
  private async play(film: OnboardingFilm, phone: OnboardingPhone): Promise<void> {
    this.film.value = film
    this.phase.value = 'film'
    await film.rest()
    phone.turnOn()
    await pause(1000)
    if (phone.systemIndex === 0) return
    const seconds = Math.min(2.2, Math.max(0.8, 0.5 + 0.17 * phone.systemIndex))
    phone.wheel.turnTo(phone.systemIndex, seconds)
    await pause(seconds * 1000)
    // Slow devices draw few frames, and would still be on their way.
    phone.wheel.settle()
  }

  private endEvening = (): void => {
    const evening = this.evening.peek()
    this.evening.value = null
    if (evening) dropPlayer(evening)
  }

  confirmLanguage = async (): Promise<void> => {
    const phone = this.phone.peek()
    if (!phone || this.phase.peek() !== 'language') return
    this.phase.value = 'leaving'
    phone.wheel.settle()
    phone.isConfirmed.value = true
    const film = this.film.peek()
    film?.prepareDive(phone.chosen.code)
    const offer = saveLanguage(this.languages, phone.chosen.code).then(loadInterests)
    await pause(300)
    phone.isOn.value = false
    await pause(glitchTime * 1000)
    await film?.intoPhone()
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
