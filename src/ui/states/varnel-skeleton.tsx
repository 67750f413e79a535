import { cssLength, type Length } from '../theme/length'
import styles from './varnel-skeleton.module.css'

export interface VarnelSkeletonProps {
  /** Left out, the block is as wide as there is room. */
  readonly width?: Length
  readonly height?: Length
  /** "var(--pill)" for round ends. */
  readonly radius?: Length
}

/** Stands where content will be. */
export const VarnelSkeleton = ({ width, height, radius }: VarnelSkeletonProps) => (
  <div
    class={styles.block}
    style={{ width: cssLength(width), height: cssLength(height), 'border-radius': cssLength(radius) }}
    data-skeleton
  />
)
