import { pageModule } from '../../navigation/route'
import { PlaceholderController } from './placeholder-controller'
import { PlaceholderPage } from './placeholder-page'

export default pageModule({ page: PlaceholderPage, controller: (input) => new PlaceholderController(input) })
