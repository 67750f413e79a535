import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import styles from './page-skeleton.module.css'

const lines = 14

/** Stands in the place of a page that isn't laid out yet. */
export const ReaderPageSkeleton = () => (
  <VarnelSkeletonGroup>
    <div class={styles.page} data-key="reader-page-skeleton">
      <VarnelSkeleton width={200} height={24} radius={5} />
      <div style={{ height: '24px' }} />
      {Array.from({ length: lines }, (_, index) => (
        <div key={index} class={styles.line}>
          <VarnelSkeleton width={index === lines - 1 ? 180 : undefined} radius="var(--pill)" />
        </div>
      ))}
    </div>
  </VarnelSkeletonGroup>
)
