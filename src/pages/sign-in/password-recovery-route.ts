import { authApi } from '../../api/auth/auth-api'
import { find } from '../../core/registry'
import { pageModule } from '../../navigation/route'
import { i18nService } from '../../text/i18n-service'
import { PasswordRecoveryController } from './password-recovery-controller'
import { PasswordRecoveryPage } from './password-recovery-page'

export default pageModule({
  page: PasswordRecoveryPage,
  controller: () => new PasswordRecoveryController(find(authApi), find(i18nService)),
})
