import { VarnelShelfPageText } from '../../../text/groups/shelf/shelf-text'
import { emptyTab } from './empty-tab'

export default emptyTab({ drawing: 'shelf', texts: VarnelShelfPageText, message: (text) => text.savedBooksEmpty })
