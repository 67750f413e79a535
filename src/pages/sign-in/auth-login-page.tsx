import type { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { type PageProps, pageModule } from '../../navigation/route'
import { AuthLoginController } from './auth-login-controller'
import styles from './auth-login-page.module.css'
import { LoginPanel } from './login-panel'

const stars = [
  [62, 74, 1],
  [118, 36, 1.4],
  [206, 92, 1],
  [262, 48, 1.2],
  [318, 118, 1],
  [348, 62, 1.5],
  [88, 150, 0.9],
  [286, 176, 0.9],
] as const

/** The ridges, the farthest first, each a little darker than the one behind it. */
const hills = [
  { ridge: 'M0 46 C50 20 110 16 170 38 S300 76 400 26', color: '#6b3d1f' },
  { ridge: 'M0 72 C60 96 130 50 205 60 S330 112 400 82', color: '#4c2c19' },
  { ridge: 'M0 118 C70 84 140 112 215 116 S340 90 400 122', color: '#352015' },
  { ridge: 'M0 150 C90 138 165 166 245 150 S350 134 400 152', color: '#221712' },
] as const

/** What stands behind the panel: hills under the moon. It is night there by day as well. */
const EveningScene = () => (
  <div class={styles.scene}>
    <svg aria-hidden="true" class={styles.stars} viewBox="0 0 400 400" preserveAspectRatio="xMidYMin slice">
      {stars.map(([x, y, size]) => (
        <circle key={x} cx={x} cy={y} r={size} fill="#ece4d6" opacity="0.7" />
      ))}
    </svg>
    <div class={styles.moon} />
    <svg aria-hidden="true" class={styles.hills} viewBox="0 0 400 200" preserveAspectRatio="none">
      {hills.map(({ ridge, color }) => (
        <path key={color} d={`${ridge} V200 H0Z`} fill={color} />
      ))}
    </svg>
  </div>
)

/** One panel for signing in and registering, in front of a quiet scene. */
const AuthLoginPage = ({ controller }: PageProps<AuthLoginController>) => (
  <main class={styles.page}>
    <EveningScene />
    <LoginPanel controller={controller} />
  </main>
)

export default pageModule({
  page: AuthLoginPage,
  controller: (redirect: AuthLoginRedirect | undefined) => new AuthLoginController(redirect ?? null),
})
