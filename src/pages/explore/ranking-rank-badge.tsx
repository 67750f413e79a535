import { VarnelExploreRankingsPageText } from '../../text/groups/explore/explore-rankings-text'
import { useText } from '../../text/use-text'
import styles from './ranking-rank-badge.module.css'

/** The place in a ranking; the first three stand out. */
export function RankingRankBadge({ rank }: { readonly rank: number }) {
  const text = useText(VarnelExploreRankingsPageText)
  return (
    <span class={styles.rank} data-top={rank <= 3} role="img" aria-label={text.rank({ rank })}>
      {rank}
    </span>
  )
}
