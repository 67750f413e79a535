import { VarnelBookCover } from '../covers/varnel-book-cover'
import styles from './varnel-shelf-cover.module.css'

export interface VarnelShelfCoverProps {
  coverUrl?: string | null
  coverImage?: Blob | null
  /** Printed on the jacket where there is no picture. */
  title?: string | null
  width: number
  /** Cuts off the shadow below, where a lip stands in front of the book. */
  clipAtBase?: boolean
}

/** A cover that catches the light of the shelf. */
export const VarnelShelfCover = ({ coverUrl, coverImage, title, width, clipAtBase }: VarnelShelfCoverProps) => (
  <span class={clipAtBase ? `${styles.cover} ${styles.clipped}` : styles.cover} style={{ '--width': `${width}px` }}>
    <VarnelBookCover imageUrl={coverUrl} image={coverImage} title={title} width={width} />
  </span>
)
