import { VarnelCreateCenterPageText } from '../../../text/groups/create-center/create-center-text'
import { emptyTab } from './empty-tab'

export default emptyTab({ drawing: 'quill', texts: VarnelCreateCenterPageText, message: (text) => text.worksEmpty })
