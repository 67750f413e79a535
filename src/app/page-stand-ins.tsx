import { navigator } from '../navigation/navigator'
import type { StandIns } from '../navigation/page-layer'
import { regainLostPart } from '../platform/newer-version'
import { VarnelErrorText } from '../text/groups/app/error-text'
import { VarnelRootText } from '../text/groups/app/root-text'
import { VarnelAppUpdateText } from '../text/groups/components/app-update-text'
import { useText } from '../text/use-text'
import { VarnelAppBar } from '../ui/bars/varnel-app-bar'
import { VarnelPageState } from '../ui/states/varnel-page-state'
import { VarnelSpinner } from '../ui/states/varnel-spinner'
import styles from './page-stand-ins.module.css'

/** What a page shows whose code is on its way, or cannot be had. */
export function usePageStandIns(): StandIns {
  const { back, environmentRetry } = useText(VarnelRootText)
  const { connectionFailed, invalidResponse } = useText(VarnelErrorText)
  const { title: newerVersion } = useText(VarnelAppUpdateText)
  const words = { unreachable: connectionFailed, outdated: newerVersion, mistake: invalidResponse }
  return {
    loading: (
      <div class={`${styles.page} ${styles.loading}`}>
        <VarnelSpinner size={24} />
      </div>
    ),
    failed: ({ reason, retry }) => (
      <div class={styles.failed}>
        {isOverAnother() && <VarnelAppBar backLabel={back} />}
        <VarnelPageState
          drawing="moon"
          title={words[reason]}
          action={{ label: environmentRetry, onPress: () => void regainLostPart().then(retry) }}
        />
      </div>
    ),
  }
}

const isOverAnother = () => navigator.entries.value.filter(({ kind }) => kind === 'page').length > 1
