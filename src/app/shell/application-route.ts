import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { pageModule } from '../../navigation/route'
import { httpUtil } from '../../net/http-util'
import { ApplicationController } from './application-controller'
import { ApplicationPage } from './application-page'

export default pageModule({
  page: ApplicationPage,
  controller: () => new ApplicationController(find(localStorageService), find(httpUtil).offlineSince),
})
