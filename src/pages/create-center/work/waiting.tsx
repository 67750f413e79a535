import { VarnelCreatorWorkDetailPageText } from '../../../text/groups/create-center/creator-work-detail-text'
import { useText } from '../../../text/use-text'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import type { WorkCore } from './work-core'
import styles from './work-page.module.css'

interface WaitingProps {
  readonly core: WorkCore
  readonly load: () => Promise<void>
  /** Something else stands below. */
  readonly isCompact?: boolean
}

/** Until the work is there, or why it isn't. */
export function Waiting({ core, load, isCompact = false }: WaitingProps) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  if (core.failure.value) {
    const action = { label: text.retry, onPress: () => void load(), 'data-key': 'creator-work-retry' }
    const drawing = isCompact ? undefined : 'letter'
    return <VarnelPageState drawing={drawing} title={text.loadFailed} action={action} compact={isCompact} />
  }
  return (
    <VarnelSkeletonGroup>
      <div class={styles.section} data-key="creator-work-detail-skeleton">
        {[16, 320, 104, 280, 200].map((height) => (
          <VarnelSkeleton key={height} height={height} radius="var(--radius-lg)" />
        ))}
      </div>
    </VarnelSkeletonGroup>
  )
}
