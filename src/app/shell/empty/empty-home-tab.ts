import { VarnelHomeGlanceText } from '../../../text/groups/home/home-glance-text'
import { emptyTab } from './empty-tab'

export default emptyTab({ drawing: 'moon', texts: VarnelHomeGlanceText, message: (text) => text.empty })
