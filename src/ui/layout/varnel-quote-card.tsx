import { useEffect } from 'preact/hooks'
import { serifFaces } from '../type/serif-faces'
import styles from './varnel-quote-card.module.css'

export interface VarnelQuoteCardProps {
  readonly quote: string
  readonly signature?: string
  readonly source?: string
  /** As many as it takes when left out. */
  readonly maxLines?: number
}

const quoteMarkFace = serifFaces.VarnelSerifEbGaramond

export function VarnelQuoteCard({ quote, signature, source, maxLines }: VarnelQuoteCardProps) {
  useEffect(() => {
    quoteMarkFace.declare().catch(() => {})
  }, [])
  return (
    <figure class={styles.card}>
      <span class={styles.mark} style={{ 'font-family': `"${quoteMarkFace.family}"` }} aria-hidden="true">
        “
      </span>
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
