import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import styles from './notes.module.css'

/** Stands where notes or terms will be. */
export const WaitingNotes = () => (
  <VarnelSkeletonGroup>
    <div class={styles.waiting}>
      <VarnelSkeleton height={24} />
      <VarnelSkeleton height={24} />
      <VarnelSkeleton height={24} />
    </div>
  </VarnelSkeletonGroup>
)
