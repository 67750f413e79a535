import type { PageProps } from '../../navigation/route'
import type { AuthLoginController } from './auth-login-controller'
import styles from './auth-login-page.module.css'
import { EveningScene } from './evening-scene'
import { LoginPanel } from './login-panel'

/** One panel for signing in and registering, in front of a quiet scene. */
export const AuthLoginPage = ({ controller }: PageProps<AuthLoginController>) => (
  <main class={styles.page}>
    <EveningScene />
    <LoginPanel controller={controller} />
  </main>
)
