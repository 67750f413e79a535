import { VarnelCreateCenterPageText } from '../../../text/groups/create-center/create-center-text'
import { emptyTab } from './empty-tab'

export default emptyTab({ icon: 'noteEdit', texts: VarnelCreateCenterPageText, message: (text) => text.worksEmpty })
