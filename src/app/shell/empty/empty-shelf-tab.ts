import { VarnelShelfPageText } from '../../../text/groups/shelf/shelf-text'
import { emptyTab } from './empty-tab'

export default emptyTab({ icon: 'library', texts: VarnelShelfPageText, message: (text) => text.savedBooksEmpty })
