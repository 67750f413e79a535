import { readerSafetyApi } from '../../api/safety/reader-safety-api'
import { SafetyTarget } from '../../api/safety/safety-target'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { pageModule, RouteInput } from '../../navigation/route'
import { SafetyController } from './safety-controller'
import { SafetyPage } from './safety-page'

export default pageModule({
  page: SafetyPage,
  controller: (input) =>
    new SafetyController(find(readerSafetyApi), find(localStorageService), RouteInput.argument(input, SafetyTarget)),
})
