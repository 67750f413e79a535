import { authApi } from '../../api/auth/auth-api'
import { i18nLanguageApi } from '../../api/languages/i18n-language-api'
import { userProfileApi } from '../../api/profile/user-profile-api'
import { ageBandFlow } from '../../common/age-band/age-band-flow'
import type { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { type PageProps, pageModule } from '../../navigation/route'
import { i18nService } from '../../text/i18n-service'
import { AccountEntry } from './account-entry'
import { AuthLoginController } from './auth-login-controller'
import styles from './auth-login-page.module.css'
import { EveningScene } from './evening-scene'
import { LoginPanel } from './login-panel'
import { NativeLanguage } from './native-language'

/** One panel for signing in and registering, in front of a quiet scene. */
const AuthLoginPage = ({ controller }: PageProps<AuthLoginController>) => (
  <main class={styles.page}>
    <EveningScene />
    <LoginPanel controller={controller} />
  </main>
)

export default pageModule({
  page: AuthLoginPage,
  controller: (redirect: AuthLoginRedirect | undefined) => {
    const [api, storage, i18n] = [find(authApi), find(localStorageService), find(i18nService)]
    const entry = new AccountEntry(storage, find(userProfileApi), i18n, find(ageBandFlow), redirect ?? null)
    return new AuthLoginController(api, storage, i18n, new NativeLanguage(find(i18nLanguageApi), i18n), entry)
  },
})
