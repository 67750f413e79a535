import { VarnelIcon } from '../icons/varnel-icon'
import styles from './varnel-rating.module.css'

interface RatingMark {
  /** One star and this text, such as a mean. */
  label: string
  /** A CSS font shorthand. */
  font?: string
}

interface RatingStars {
  value: number
  max: number
  /** Between the stars, in pixels. */
  spacing?: number
}

export type VarnelRatingProps = { size: number } & (RatingMark | RatingStars)

export function VarnelRating({ size, ...rating }: VarnelRatingProps) {
  if ('label' in rating) {
    return (
      <span class={styles.rating} role="img" aria-label={rating.label}>
        <VarnelIcon name="star" state="active" size={size} color="var(--accent)" />
        <span class={styles.label} style={{ font: rating.font }}>
          {rating.label}
        </span>
      </span>
    )
  }
  const { value, max, spacing } = rating
  return (
    <span class={styles.rating} style={{ gap: spacing }} role="img" aria-label={`${value} / ${max}`}>
      {Array.from({ length: max }, (_, index) =>
        index < value ? (
          <VarnelIcon name="star" state="active" size={size} color="var(--accent)" />
        ) : (
          <VarnelIcon name="star" size={size} color="var(--text-disabled)" />
        ),
      )}
    </span>
  )
}
