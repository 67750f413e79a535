import { PageController } from '../../../navigation/page-controller'
import { pageModule } from '../../../navigation/route'
import { VarnelCreateCenterPageText } from '../../../text/groups/create-center/create-center-text'
import { useText } from '../../../text/use-text'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import styles from './empty-create-center-tab.module.css'

const CreateCenterTab = () => (
  <div class={styles.tab}>
    <VarnelPageState drawing="quill" title={useText(VarnelCreateCenterPageText).worksEmpty} />
  </div>
)

export default pageModule({ page: CreateCenterTab, controller: () => new PageController() })
