/*
 * Chooses what the onboarding shows from three of the controller's signals. Without a phone there
 * is only the evening scene; with one, the phone stands in the film or, where there is no film, on
 * a still picture scaled to the window. Both stages get the same phone and the same confirm
 * callback, and the spinner or the interests come after them.
 */
import { useLayoutEffect } from 'preact/hooks'
import type { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { EveningScene } from '../../common/scene/evening-scene'
import { type PageProps, pageModule } from '../../navigation/route'
import { appAddress } from '../../platform/app-address'
import { screenInsets, windowSize } from '../../platform/screen'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import { FilmView } from './film-view'
import { InterestsView } from './interests-view'
import { OnboardingController } from './onboarding-controller'
import styles from './onboarding-page.module.css'
import { type OnboardingPhone, screenUnits } from './onboarding-phone'
import { PhoneScreen } from './phone-screen'

const OnboardingPage = ({ controller }: PageProps<OnboardingController>) => {
  const [phone, film, phase] = [controller.phone.value, controller.film.value, controller.phase.value]
  // The phone may still be null here; the assertion holds because the stage is only spread where
  // the phone has been checked. Outside the language phase onConfirm is undefined, which disables
  // the list and the button.
  const stage = { phone: phone!, onConfirm: phase === 'language' ? controller.confirmLanguage : undefined }
  return (
    <main class={styles.page}>
      <EveningScene film={controller.evening.value} />
      {phone && (
        <div inert={phase === 'interests'}>
          {film ? <FilmView film={film} {...stage} /> : <StillStage {...stage} />}
        </div>
      )}
      {phase === 'leaving' && (
        <div class={styles.wait}>
          <VarnelSpinner size={32} />
        </div>
      )}
      {phase === 'interests' && <InterestsView controller={controller} />}
    </main>
  )
}

interface StageProps {
  readonly phone: OnboardingPhone
  readonly onConfirm: (() => void) | undefined
}

/** The least room around the phone, in pixels. */
const margin = 24

/** The desk as a picture, and the phone's screen as large as it fits. */
function StillStage({ phone, onConfirm }: StageProps) {
  const { top, right, bottom, left } = screenInsets.value
  const width = windowSize.width.value - left - right - 2 * margin
  const height = windowSize.height.value - top - bottom - 2 * margin
  // The tighter side decides. A window of 390 by 844 without insets leaves 342 by 796, so the
  // scale is the smaller of 0.475 and about 0.507. A window smaller than its margins gives 0
  // instead of a negative scale, which would mirror the phone.
  const scale = Math.max(0, Math.min(width / screenUnits.width, height / screenUnits.height))
  useLayoutEffect(() => {
    // The phone derives its button's height from this width: at 342 pixels, 44 pixels are about
    // 92.6 units.
    phone.shownWidth = screenUnits.width * scale
  }, [phone, scale])
  return (
    <div class={styles.still} style={{ backgroundImage: `url(${appAddress('assets/images/onboarding_desk.jpg')})` }}>
      <div
        class={styles.phone}
        style={{
          left: `${left + margin + (width - screenUnits.width * scale) / 2}px`,
          top: `${top + margin + (height - screenUnits.height * scale) / 2}px`,
          scale,
        }}
      >
        <PhoneScreen phone={phone} onConfirm={onConfirm} />
      </div>
    </div>
  )
}

export default pageModule({
  page: OnboardingPage,
  controller: (redirect: AuthLoginRedirect | undefined) => new OnboardingController(redirect ?? null),
})
