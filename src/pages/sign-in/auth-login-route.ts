import { authApi } from '../../api/auth/auth-api'
import { i18nLanguageApi } from '../../api/languages/i18n-language-api'
import { userProfileApi } from '../../api/profile/user-profile-api'
import { ageBandFlow } from '../../common/age-band/age-band-flow'
import { AuthLoginRedirect } from '../../common/route-arguments/auth-login-redirect'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { pageModule, RouteInput } from '../../navigation/route'
import { i18nService } from '../../text/i18n-service'
import { AccountEntry } from './account-entry'
import { AuthLoginController } from './auth-login-controller'
import { AuthLoginPage } from './auth-login-page'
import { NativeLanguage } from './native-language'

export default pageModule({
  page: AuthLoginPage,
  controller: (input) => {
    const [api, storage, i18n] = [find(authApi), find(localStorageService), find(i18nService)]
    const redirect = RouteInput.argument(input, AuthLoginRedirect)
    const entry = new AccountEntry(storage, find(userProfileApi), i18n, find(ageBandFlow), redirect)
    return new AuthLoginController(api, storage, i18n, new NativeLanguage(find(i18nLanguageApi), i18n), entry)
  },
})
