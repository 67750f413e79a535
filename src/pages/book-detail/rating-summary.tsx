import type { ReaderWorkRating } from '../../api/works/reader-work'
import { VarnelFormat } from '../../text/format'
import { VarnelHomeBookDetailText } from '../../text/groups/home/home-book-detail-text'
import { VarnelSemantics } from '../../text/semantics'
import { useText } from '../../text/use-text'
import { VarnelRating } from '../../ui/covers/varnel-rating'
import styles from './rating-summary.module.css'

/** The mean of all ratings, and how often each number of stars was given. */
export function RatingSummary({ rating }: { readonly rating: ReaderWorkRating }) {
  const text = useText(VarnelHomeBookDetailText)
  return (
    <div class={styles.summary}>
      <div class={styles.mean}>
        <VarnelRating label={VarnelFormat.decimal(rating.average)} size={28} font="700 var(--ui-text1)" />
        <p class={styles.count}>{text.ratingCount(rating.totalCount)}</p>
      </div>
      <div class={styles.distribution}>
        {rating.distributionPercents.map((percent, place) => {
          const star = 5 - place
          const label = VarnelSemantics.pair(text.reviewStar({ star }), `${percent}%`)
          return (
            <div key={star} class={styles.row} role="img" aria-label={label}>
              <span>{star}</span>
              <span class={styles.track}>
                <span class={styles.share} style={{ width: `${percent}%` }} />
              </span>
              <span class={styles.percent}>{percent}%</span>
            </div>
          )
        })}
      </div>
    </div>
  )
}
