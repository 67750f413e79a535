import { VarnelExploreWorkListPageText } from '../../../text/groups/explore/explore-work-list-text'
import { emptyTab } from './empty-tab'

export default emptyTab({ icon: 'compass', texts: VarnelExploreWorkListPageText, message: (text) => text.empty })
