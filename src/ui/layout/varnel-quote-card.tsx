import styles from './varnel-quote-card.module.css'

export interface VarnelQuoteCardProps {
  readonly quote: string
  readonly signature?: string
  readonly source?: string
  /** As many as it takes when left out. */
  readonly maxLines?: number
}

/** One half of an opening quotation mark. Drawn, since letters of the wanted look would have to be fetched for it alone. */
const drop = 'M10.2.6C4.4 3 .4 7.4.4 12.2a5 5 0 1 0 6-4.9c.6-1.7 2.2-3.2 4.8-4.5Z'

export function VarnelQuoteCard({ quote, signature, source, maxLines }: VarnelQuoteCardProps) {
  return (
    <figure class={styles.card}>
      <svg class={styles.mark} viewBox="0 0 25 18" aria-hidden="true">
        <path d={drop} />
        <path d={drop} transform="translate(13.4)" />
      </svg>
      <div class={styles.lines}>
        <blockquote class={styles.quote} style={{ '--lines': maxLines ?? 'none' }}>
          {quote}
        </blockquote>
        {signature && <p class={styles.signature}>{signature}</p>}
        {source && <p class={styles.source}>{source}</p>}
      </div>
    </figure>
  )
}
