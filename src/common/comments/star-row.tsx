import { VarnelBookRatePageText } from '../../text/groups/book-detail/book-rate-text'
import { useText } from '../../text/use-text'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import styles from './star-row.module.css'

interface BookStarRowProps {
  /** From 1 to 5; 0 for none yet. */
  readonly rating: number
  readonly onChanged: (rating: number) => void
}

const stars = [1, 2, 3, 4, 5]

/** Five stars to be picked, by a tap or by sweeping over them. */
export function BookStarRow({ rating, onChanged }: BookStarRowProps) {
  const text = useText(VarnelBookRatePageText)
  const sweep = ({ currentTarget, clientX, buttons }: PointerEvent) => {
    if (buttons === 0) return
    const row = currentTarget as HTMLElement
    const { left, right, width } = row.getBoundingClientRect()
    const way = getComputedStyle(row).direction === 'rtl' ? right - clientX : clientX - left
    onChanged(Math.min(5, Math.max(1, Math.ceil((5 * way) / width))))
  }
  return (
    // Keyboards and screen readers use the buttons.
    <div class={styles.row} onPointerDown={sweep} onPointerMove={sweep}>
      {stars.map((star) => (
        <button
          key={star}
          type="button"
          class={styles.star}
          aria-label={text.starSemanticLabel({ star })}
          aria-pressed={star <= rating}
          onClick={() => onChanged(star)}
          data-key={`star-${star}`}
        >
          <VarnelIcon
            name="star"
            state={star <= rating ? 'active' : 'defaultState'}
            size={28}
            color={star <= rating ? 'var(--accent)' : 'var(--text-tertiary)'}
          />
        </button>
      ))}
    </div>
  )
}
