import type { ReaderIllustration } from '../../../api/reader/chapter/illustration'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { usePicture } from '../../../ui/images/use-picture'
import styles from './illustration-block.module.css'
import { useIllustrationSource } from './illustration-scope'

export interface ReaderIllustrationBlockProps {
  readonly illustration: ReaderIllustration
  readonly height: number
  /** Shows all of the picture, or fills the box with it. */
  readonly fit: 'contain' | 'cover'
  readonly rounded?: boolean
}

/** A picture of the text, as wide as it is given room; an empty frame until it is there. */
export function ReaderIllustrationBlock({ illustration, height, fit, rounded }: ReaderIllustrationBlockProps) {
  const picture = usePicture(useIllustrationSource(illustration))
  return (
    <div
      class={rounded ? `${styles.frame} ${styles.rounded}` : styles.frame}
      style={{ height: `${height}px` }}
      role="img"
      aria-label={illustration.alt || undefined}
    >
      {picture.state !== 'shown' && (
        <span class={styles.placeholder}>
          <VarnelIcon name="image" size={32} color="var(--reader-text-secondary)" />
        </span>
      )}
      {picture.image && (
        <img {...picture.image} class={styles.picture} style={{ objectFit: fit }} decoding="async" alt="" />
      )}
    </div>
  )
}
