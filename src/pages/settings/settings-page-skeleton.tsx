import { VarnelSkeleton } from '../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../ui/states/varnel-skeleton-group'
import styles from './settings-page-skeleton.module.css'

/** Stands where the groups will be while the account's settings are on their way. */
export const SettingsPageSkeleton = () => (
  <VarnelSkeletonGroup>
    <div class={styles.groups} data-key="settings-page-skeleton">
      {[3, 2, 2].map((rows, place) => (
        <div key={place} class={styles.group}>
          <VarnelSkeleton width={64} height={10} />
          <VarnelSkeleton height={rows * 56} radius="var(--radius-lg)" />
        </div>
      ))}
      <VarnelSkeleton height={44} radius="var(--pill)" />
    </div>
  </VarnelSkeletonGroup>
)
