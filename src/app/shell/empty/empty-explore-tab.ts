import { VarnelExploreWorkListPageText } from '../../../text/groups/explore/explore-work-list-text'
import { emptyTab } from './empty-tab'

export default emptyTab({ drawing: 'hills', texts: VarnelExploreWorkListPageText, message: (text) => text.empty })
