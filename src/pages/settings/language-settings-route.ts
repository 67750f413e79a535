/*
 * Pairs the language settings page with a factory for its controller. The registry lookups stand
 * inside the factory, so they happen when a controller is made and not when the module is
 * imported.
 */
import { i18nLanguageApi } from '../../api/languages/i18n-language-api'
import { userProfileApi } from '../../api/profile/user-profile-api'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { pageModule } from '../../navigation/route'
import { i18nService } from '../../text/i18n-service'
import { LanguageSettingsController } from './language-settings-controller'
import { LanguageSettingsPage } from './language-settings-page'

export default pageModule({
  page: LanguageSettingsPage,
  controller: () =>
    new LanguageSettingsController(
      find(i18nService),
      find(i18nLanguageApi),
      find(userProfileApi),
      find(localStorageService),
    ),
})
