import { useLayoutEffect } from 'preact/hooks'
import type { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { type PageProps, pageModule } from '../../navigation/route'
import { appAddress } from '../../platform/app-address'
import { screenInsets, windowSize } from '../../platform/screen'
import { InterestsView } from './interests-view'
import { OnboardingController } from './onboarding-controller'
import styles from './onboarding-page.module.css'
import { type OnboardingPhone, screenUnits } from './onboarding-phone'
import { PhoneScreen } from './phone-screen'

const OnboardingPage = ({ controller }: PageProps<OnboardingController>) => {
  const phone = controller.phone.value
  const phase = controller.phase.value
  return (
    <main class={styles.page}>
      {phone && phase !== 'interests' && (
        <StillStage phone={phone} onConfirm={phase === 'language' ? controller.confirmLanguage : undefined} />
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
  const scale = Math.max(0, Math.min(width / screenUnits.width, height / screenUnits.height))
  useLayoutEffect(() => {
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
