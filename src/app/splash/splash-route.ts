import { authApi } from '../../api/auth/auth-api'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { pageModule } from '../../navigation/route'
import { clientRuntimeApi } from '../../net/client-runtime-api'
import { SplashController } from './splash-controller'
import { SplashPage } from './splash-page'

export default pageModule({
  page: SplashPage,
  controller: () => new SplashController(find(authApi), find(localStorageService), find(clientRuntimeApi)),
})
