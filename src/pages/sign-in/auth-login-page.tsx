import { useSignal } from '@preact/signals'
import { useEffect } from 'preact/hooks'
import type { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { EveningScene } from '../../common/scene/evening-scene'
import { type PlayingScene, SceneHandover } from '../../common/scene/scene-handover'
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
  const scene = useSignal<PlayingScene | null>(null)
  const variant = variantFor(windowSize.width.value, windowSize.height.value)
  const isStill = reducedMotion.value
  useEffect(() => {
    if (isStill) return
    return playEvening(variant, (playing) => {
      scene.value = playing
    })
  }, [variant, isStill])
  return <EveningScene scene={scene.value} />
}

/** Returns a function that ends it, unless the player was left to another page. */
function playEvening(variant: SceneVariant, show: (scene: PlayingScene | null) => void): () => void {
  const scene = { player: scenePlayer(eveningPath(variant, 'mp4'), { loops: true }), variant }
  let isPlaying = false
  let isOver = false
  const start = async () => {
    try {
      await startPlaying(scene.player)
      if (isOver) return
      isPlaying = true
      SceneHandover.publish(scene)
      show(scene)
    } catch (thrown) {
      if (!isOver)
        developerLog('LoginSceneBackdrop', 'login scene video unavailable, keeping the poster', asFailure(thrown))
    }
  }
  void start()
  return () => {
    isOver = true
    if (isPlaying && !SceneHandover.isOwn(scene.player)) return
    SceneHandover.publish(null)
    show(null)
    dropPlayer(scene.player)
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
