import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import styles from './trial-skeleton.module.css'

const lines = (widths: readonly (number | undefined)[]) =>
  widths.map((width, index) => <VarnelSkeleton key={index} width={width} height={10} radius="var(--pill)" />)

/** Stands where the first card will be. `index.html` has a picture of it. */
export const TrialSkeleton = () => (
  <div class={styles.card} data-key="home-trial-skeleton">
    <VarnelSkeletonGroup>
      <div class={styles.head}>
        <VarnelSkeleton width={107} height={150} radius={2} />
        <div class={styles.words}>{lines([140, 96, 120])}</div>
      </div>
      <div class={styles.summary}>{lines([undefined, 220])}</div>
      <div class={styles.text}>{lines([...Array.from({ length: 13 }, () => undefined), 180])}</div>
    </VarnelSkeletonGroup>
  </div>
)
