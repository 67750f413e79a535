import { type Signal, useSignal } from '@preact/signals'
import { useEffect } from 'preact/hooks'
import type { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { EveningScene } from '../../common/scene/evening-scene'
import { SceneHandover } from '../../common/scene/scene-handover'
import { eveningPath, type SceneVariant, variantFor } from '../../common/scene/scene-variant'
import { developerLog } from '../../core/developer-log'
import { type PageProps, pageModule } from '../../navigation/route'
import { asFailure } from '../../platform/failure'
import { reducedMotion } from '../../platform/motion-preference'
import { dropPlayer, scenePlayer, startPlaying } from '../../platform/scene-player'
import { windowSize } from '../../platform/screen'
import { AuthLoginController } from './auth-login-controller'
import styles from './auth-login-page.module.css'
import { LoginPanel } from './login-panel'

/** What stands behind the panel: it moves where the device and the reader let it. */
function LoginSceneBackdrop() {
  const film = useSignal<HTMLVideoElement | null>(null)
  const variant = variantFor(windowSize.width.value, windowSize.height.value)
  const isStill = reducedMotion.value
  useEffect(() => (isStill ? undefined : playEvening(variant, film)), [variant, isStill])
  return <EveningScene film={film.value} />
}

/** Returns a function that ends it, unless the player was left to another page. */
function playEvening(variant: SceneVariant, shown: Signal<HTMLVideoElement | null>): () => void {
  const player = scenePlayer(eveningPath(variant, 'mp4'), { loops: true })
  let isOver = false
  const start = async () => {
    try {
      await startPlaying(player)
      if (isOver) return
      SceneHandover.publish(player)
      shown.value = player
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (!isOver) developerLog('LoginSceneBackdrop', 'login scene video unavailable, keeping the poster', failure)
    }
  }
  void start()
  return () => {
    isOver = true
    if (shown.peek() === player && !SceneHandover.isOwn(player)) return
    SceneHandover.publish(null)
    shown.value = null
    dropPlayer(player)
  }
}

/** One panel for signing in and registering, in front of a quiet scene. */
const AuthLoginPage = ({ controller }: PageProps<AuthLoginController>) => (
  <main class={styles.page}>
    <LoginSceneBackdrop />
    <LoginPanel controller={controller} />
  </main>
)

export default pageModule({
  page: AuthLoginPage,
  controller: (redirect: AuthLoginRedirect | undefined) => new AuthLoginController(redirect ?? null),
})
