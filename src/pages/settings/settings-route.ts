import { authApi } from '../../api/auth/auth-api'
import { i18nLanguageApi } from '../../api/languages/i18n-language-api'
import { readerPreferencesApi } from '../../api/profile/reader-preferences-api'
import { userProfileApi } from '../../api/profile/user-profile-api'
import { appThemeModeService } from '../../common/theme/app-theme-mode-service'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { pageModule } from '../../navigation/route'
import { i18nService } from '../../text/i18n-service'
import { SettingsController } from './settings-controller'
import { SettingsPage } from './settings-page'

export default pageModule({
  page: SettingsPage,
  controller: () =>
    new SettingsController({
      profileApi: find(userProfileApi),
      preferencesApi: find(readerPreferencesApi),
      authApi: find(authApi),
      languageApi: find(i18nLanguageApi),
      storage: find(localStorageService),
      i18n: find(i18nService),
      theme: find(appThemeModeService),
    }),
})
